// A router can come with a configuration that its maker has installed. After the login a box asks the user to
// keep that configuration, to remove it, or to read its script first.
#include "api/routing/handler.h"
#include "api/routing/showerror.h"
#include "app/mainwindow.h"

static constexpr unsigned path[] = {24, 8, noID};
static constexpr unsigned keepCommand = 11, removeCommand = 12;
static constexpr unsigned descriptionField = 2, scriptField = 3;

void MainWindow::queryDefaultConfiguration(IEvent*) {
    nv::message request;
    getGlobalHandler()->request(CMD_GET, path, request,
                                bindCounted(this, &MainWindow::onDefaultConfiguration), 0);
}

void MainWindow::onDefaultConfiguration(IMessageEvent* event) {
    const nv::message reply = event->getMessage();
    if (isError(reply)) return;
    defaultConfigurationScript = reply.getString(scriptField);
    const string text =
        "The following default configuration has been installed on your router:\r\n\r\n" +
        reply.getString(descriptionField) +
        "\r\nYou can click on \"Show Script\" to see the exact commands that are used to add and remove this "
        "default configuration.To remove this default configuration click on \"Remove Configuration\" or "
        "click on \"OK\" to continue. \r\n\r\nNOTE: If you are connected using the above IP and you remove "
        "it, you will be disconnected.\r\n";
    const Reference<IMessageBox> box = createBigMessageBox("Kestrune Default Configuration", text);
    box->setListener(bindCounted(this, &MainWindow::acceptDefaultConfiguration));
    box->addSeparator();
    box->addButton(bindCounted(this, &MainWindow::removeDefaultConfiguration), "Remove Configuration");
    box->addButton(bindCounted(this, &MainWindow::showDefaultConfigurationScript), "Show Script...");
    box->show();
}

void MainWindow::acceptDefaultConfiguration(IEvent*) {
    nv::message request;
    getGlobalHandler()->send(keepCommand, path, request);
}

void MainWindow::removeDefaultConfiguration(IEvent*) {
    nv::message request;
    const auto onReply = [](const nv::message& reply) { showError("Couldn't remove configuration", reply); };
    getGlobalHandler()->request(removeCommand, path, request, bindReply(onReply), 0);
}

// Closing the script's box queries the router again, so the question comes back until the user answers it.
void MainWindow::showDefaultConfigurationScript(IEvent*) {
    const Reference<IMessageBox> box =
        createBigMessageBox("Kestrune Default Configuration Script", defaultConfigurationScript);
    box->setListener(bindCounted(this, &MainWindow::queryDefaultConfiguration));
    box->show();
}
