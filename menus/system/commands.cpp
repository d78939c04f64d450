// The entries of the launcher that each send one command.
#include "api/login/login.h"
#include "app/application.h"
#include "gen/menu.h"
#include "menus/files/files.h"
#include "menus/menus.h"
#include "menus/system/users.h"

static constexpr unsigned wholeRouter = 24; // the path that takes the commands below
static constexpr unsigned rebootCommand = 5, shutdownCommand = 6, resetCommand = 7, supportFileCommand = 10;

// The user's preferences are stored on the router, so they must be sent before it goes down.
static void saveLoginSettings() {
    // The order matters: settings saved after the preferences have been sent would miss the
    // transfer.
    saveAllSettings();
    getLogin()->savePreferences(nullptr);
}

// clang-format off
static CType& ownPassword() {
    // Goes to the path of the users, not to wholeRouter like the other commands here. The new
    // password and its confirmation have separate fields, 3 and 22, so both are sent. Thanks to
    // resetOnOpen, passwords from an earlier use don't reappear.
    return cdoit("Change").path(userPath()) | title("Password") | command(changePasswordCommand) | resetOnOpen | with({
        spassword("Old Password").id(27_string),
        spassword("New Password").id(3_string),
        spassword("Confirm Password").id(22_string),
    });
}

static CType& goDown(const char* name, unsigned number, const char* text) {
    // The settings are sent in beforeRun, because once the command has run the router may no
    // longer answer.
    return cdoit(name).path(wholeRouter) | command(number) | question(text) | beforeRun(saveLoginSettings);
}

static CType& resetConfiguration() {
    // The rows are arguments of the command and are numbered for it alone: field 1 is a switch
    // here, but the file's name in supportFile(). An empty "Run After Reset" is allowed, since it
    // is optional.
    return cdoit("Reset Configuration").path(wholeRouter) | command(resetCommand)
        | question("Do you want to reset all your configuration and reboot?") | errorTitle("Could't reset configuration") | with({
        sbool("Keep User Configuration").id(1_bool),
        sbool("No Default Configuration").id(3_bool),
        sbool("Do Not Backup").id(4_bool),
        sstring("Run After Reset").id(5_string) | optional | values(filePath()),
    });
}

static CType& supportFile() {
    // The name starts out as "kernix.kxr" and may be changed, but not cleared.
    return cdoit("Make it!").path(wholeRouter) | title("Make Kernix.kxr") | command(supportFileCommand)
        | buttonText("Creating kernix file. Might take a while...") | with({
        sstring("File Name").id(1_string) | nonEmpty | def("kernix.kxr"),
    });
}

static IService* inSystem(const char* entry, CType& doit) { return CService("System", entry, entry, 500).add(doit).service(); }

IService* passwordService()           { return inSystem("Password", ownPassword()); }
IService* rebootService()             { return inSystem("Reboot", goDown("Reboot", rebootCommand, "Do you want to reboot the router?")); }
IService* shutdownService()           { return inSystem("Shutdown", goDown("Shutdown", shutdownCommand, "Do you want to shut down the router?")); }
IService* resetConfigurationService() { return inSystem("Reset Configuration", resetConfiguration()); }
// Doesn't use inSystem(), as this entry isn't placed under "System".
IService* makeKernixService()         { return CService("Make Kernix.kxr", "Make Kernix.kxr", 1000).add(supportFile()).service(); }
// clang-format on
