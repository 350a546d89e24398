using Orvo.UI;
using Tirro.UI;

namespace Tirro.Shell;

public enum ShareResult
{
    Unknown = 0,
    Shared = 1,
    NotShared = 2,
}

/// The ways out of the application that every desktop has: the clipboard and a mail.
internal static class ShareSheet
{
    private const string Clipboard = "clipboard";
    private const string ByMail = "mail";

    /// Without a link only the text is shared.
    public static async Task<(ShareResult Result, string Target)> Show(
        string? link, string title, string subject, string text)
    {
        var target = await SheetFrame.Show("Share", sheet =>
        [
            Sections.Heading(title.Length > 0 ? title : "Share"),
            Menus.Card("Ways",
                Menus.Action("share", "Copy the link", () => sheet.Dismiss(Clipboard)),
                Menus.Action("mail", "Send it by mail", () => sheet.Dismiss(ByMail))),
        ]);
        var message = string.Join('\n', new[] { text, link }.Where(static part => !string.IsNullOrEmpty(part)));
        return (target switch
        {
            Clipboard => Copy(link ?? text),
            ByMail when Mail.Open("", subject, message) => ShareResult.Shared,
            _ => ShareResult.NotShared,
        }, target);
    }

    private static ShareResult Copy(string text)
    {
        Stage.Running.Host.Clipboard = text;
        ToastManager.Show("Copied. Paste it wherever you like.");
        return ShareResult.Shared;
    }
}
