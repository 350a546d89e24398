using Tirro.UI;

namespace Tirro.Shell;

public enum ShareResult
{
    Unknown = 0,
    Shared = 1,
    NotShared = 2,
}

/// <summary>The ways out of the application that every desktop has: the clipboard and a mail.</summary>
internal static class ShareSheet
{
    private const string ByClipboard = "clipboard";
    private const string ByMail = "mail";

    /// <summary>Without a link only the text is shared.</summary>
    public static async Task<(ShareResult Result, string Target)> Show(
        string? link, string title, string subject, string text)
    {
        var copy = link is null ? "Copy the text" : "Copy the link";
        var target = await SheetFrame.Show("Share", sheet =>
        [
            Sections.Heading(title.Length > 0 ? title : "Share"),
            Menus.Card("Ways",
                Menus.Action("share", copy, () => sheet.Dismiss(ByClipboard)),
                Menus.Action("mail", "Send it by mail", () => sheet.Dismiss(ByMail))),
        ]);
        var message = string.Join('\n', new[] { text, link }.Where(static part => !string.IsNullOrEmpty(part)));
        var isShared = target switch
        {
            ByClipboard => Copy(link ?? text),
            ByMail => await Mail.Offer(
                "Send it by mail", "Your mail program opens with the words and the link in it.", "", subject, message,
                message),
            _ => false,
        };
        return (isShared ? ShareResult.Shared : ShareResult.NotShared, target);
    }

    private static bool Copy(string text)
    {
        Clipboard.Copy(text);
        return true;
    }
}
