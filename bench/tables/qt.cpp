/*
 * Puts Qt's table view behind the benchmark's table interface: the model feeds a sorting and
 * filtering proxy, and the proxy feeds the view. Each operation acts on the proxy, the scroll bar
 * or the model and then paints before it returns, so whoever times the call times the painting
 * too. Sorting and filtering reorder only the proxy's rows; the model keeps the order of the
 * samples.
 */
#include <QAbstractTableModel>
#include <QApplication>
#include <QHeaderView>
#include <QScrollBar>
#include <QSortFilterProxyModel>
#include <QTableView>

#include "bench/tables/contender.h"

namespace {

// As one would write it for speed: texts are kept ready, and numbers sort as numbers.
class Model : public QAbstractTableModel {
public:
    static constexpr int sortRole = Qt::UserRole;

    explicit Model(const std::vector<Sample>& samples) {
        for (const Sample& sample : samples)
            rows.push_back({sample.name.c_str(), sample.list.c_str(), sample.interface.c_str(),
                            sample.address, std::to_array(sample.numbers)});
    }

    // Cells have no children; a count for a valid parent would turn the table into a tree.
    int rowCount(const QModelIndex& parent) const override { return parent.isValid() ? 0 : rows.size(); }
    int columnCount(const QModelIndex&) const override { return fieldCount; }
    QVariant headerData(int section, Qt::Orientation, int role) const override {
        return role == Qt::DisplayRole && section < fieldCount ? titles[section] : QVariant();
    }
    QVariant data(const QModelIndex& index, int role) const override {
        if (role != Qt::DisplayRole && role != sortRole) return {};
        const Row& row = rows[index.row()];
        switch (index.column()) {
        case nameField:
            return row.name;
        case listField:
            return row.list;
        case interfaceField:
            return row.interface;
        case addressField:
            if (role == sortRole) return row.address;
            return QString::asprintf("%u.%u.%u.%u", row.address >> 24, row.address >> 16 & 255,
                                     row.address >> 8 & 255, row.address & 255);
        }
        // The number columns must follow bytesField without a gap: bytesField reads numbers[0],
        // the next column numbers[1].
        return row.numbers[index.column() - bytesField];
    }

    void setBytes(int row, unsigned bytes) {
        rows[row].numbers[0] = bytes;
        // The proxy sorts dynamically by default, so this signal moves the row if its sort key has
        // changed.
        Q_EMIT dataChanged(index(row, bytesField), index(row, bytesField));
    }

private:
    struct Row {
        QString name, list, interface;
        unsigned address;
        std::array<unsigned, 4> numbers;
    };
    std::vector<Row> rows;
};

class QtTable : public Contender {
public:
    explicit QtTable(const std::vector<Sample>& samples) : model(samples) {
        constexpr int rowHeight = 15, fontHeight = 11; // as ours, so that a page is as many cells
        QFont font("DejaVu Sans");
        font.setPixelSize(fontHeight);
        view.setFont(font);
        proxy.setSourceModel(&model);
        proxy.setSortRole(Model::sortRole);
        view.setModel(&proxy);
        view.setWordWrap(false);
        view.verticalHeader()->hide();
        view.verticalHeader()->setMinimumSectionSize(rowHeight);
        view.verticalHeader()->setDefaultSectionSize(rowHeight);
        view.horizontalHeader()->setDefaultSectionSize(columnWidth);
        view.resize(windowWidth, windowHeight);
        view.show();
        paint();
    }

    void sortBy(Column column) override {
        proxy.sort(column);
        paint();
    }
    void filterNames(const std::string& part) override {
        // The proxy matches its key column, 0 by default, so nameField has to be that column. An
        // empty text lets all rows through.
        proxy.setFilterFixedString(part.c_str());
        paint();
    }
    void scrollPage() override {
        view.verticalScrollBar()->triggerAction(QAbstractSlider::SliderPageStepAdd);
        paint();
    }
    void change(const std::vector<Change>& changes) override {
        for (auto [sample, bytes] : changes) model.setBytes(sample, bytes);
        paint();
    }

    unsigned countRows() override { return proxy.rowCount(); }
    // With no rows left, the index is invalid and its row of -1 becomes the largest unsigned.
    unsigned getFirstSample() override { return proxy.mapToSource(proxy.index(0, 0)).row(); }

private:
    void paint() {
        // update() only schedules the painting; processing the events carries it out within the
        // timed call.
        view.viewport()->update();
        QApplication::processEvents();
    }

    Model model;
    QSortFilterProxyModel proxy;
    QTableView view;
};

} // namespace

std::unique_ptr<Contender> createQtTable(const std::vector<Sample>& samples) {
    static int count = 1;
    // QApplication keeps referring to the count and the arguments, so they must live as long as it
    // does.
    static char name[] = "tables-speed", *arguments[] = {name, nullptr};
    // Qt picks its platform when the application is created, so this has to come first.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    new QApplication(count, arguments);
    return std::make_unique<QtTable>(samples);
}
