#pragma once

class IBase;
class ICopyHooks;
class IPasteHooks;

// Copy and paste of whatever a window offers and takes. (Plain text: clipboardtext.h.) False means that
// nothing was copied or pasted; a failed copy leaves the clipboard as it was. So does a copy whose data comes
// after something else was copied.
bool copyToClipboard(IBase* source, ICopyHooks* hooks);
bool pasteFromClipboard(IBase* target, IPasteHooks* hooks);
