#include "wtk/exchange/dataobject.h"

#include <gtest/gtest.h>

#include <cstring>

#include "platform/exchange.h"
#include "platform/testing.h"

namespace {

constexpr unsigned first = 100, second = 101;

std::string read(IDataObject* data, unsigned format) {
    char bytes[4] = "";
    return getData(data, format, bytes, 3) ? bytes : "none";
}

TEST(DataObject, GivesWhatItWasGivenLastInTheFirstOrder) {
    const auto data = Held<IDataObject>::adopt(createDataObject(nullptr));
    EXPECT_FALSE(hasData(data.get(), first));
    for (auto [format, bytes] : {std::pair{second, "old"}, {first, "one"}, {second, "new"}})
        setData(data.get(), format, bytes, 3);
    EXPECT_EQ(read(data.get(), first) + read(data.get(), second), "onenew");

    IEnumFORMATETC* list = nullptr;
    ASSERT_EQ(data->EnumFormatEtc(DATADIR_GET, &list), S_OK);
    const auto kept = Held<IEnumFORMATETC>::adopt(list);
    FORMATETC formats[3];
    ULONG count = 99;
    EXPECT_EQ(list->Next(3, formats, nullptr), S_FALSE); // who asks for several must hear how many came
    EXPECT_EQ(list->Next(3, formats, &count), S_FALSE);
    EXPECT_EQ(count, 2u);
    EXPECT_EQ(formats[0].cfFormat, second);
    EXPECT_EQ(formats[1].cfFormat, first);
}

TEST(DataObject, GivesNoMoreThanItHas) {
    const auto data = Held<IDataObject>::adopt(createDataObject(nullptr));
    setData(data.get(), first, "ab", 2);
    EXPECT_EQ(read(data.get(), first), "none");
    FORMATETC asStream{first, nullptr, DVASPECT_CONTENT, -1, TYMED_ISTREAM};
    EXPECT_EQ(data->QueryGetData(&asStream), DV_E_TYMED);
}

TEST(DataObject, KeepsWhatItHadWhenThereIsNoMemoryForMore) {
    const auto data = Held<IDataObject>::adopt(createDataObject(nullptr));
    setData(data.get(), first, "old", 3);
    FORMATETC format = inBlock(first);
    STGMEDIUM medium{TYMED_HGLOBAL, {GlobalAlloc(GMEM_MOVEABLE, 3)}, nullptr};
    testdesk::failNext("GlobalAlloc");
    EXPECT_TRUE(FAILED(data->SetData(&format, &medium, false)));
    ReleaseStgMedium(&medium);
    EXPECT_EQ(read(data.get(), first), "old");
}

} // namespace
