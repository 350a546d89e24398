using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Whether the learner has shared something.</summary>
public enum ShareResult
{
    Unknown = 0,
    Shared = 1,
    NotShared = 2,
}

/// <summary>The sheet on which the learner chooses how to share something. It offers what every desktop has: the
/// clipboard and a mail program.</summary>
internal static class ShareSheet
{
    private const string ClipboardMethod = "clipboard";
    private const string MailMethod = "mail";

    /// <summary>Shows the sheet. Without a link only the text is shared.</summary>
    public static async Task<(ShareResult Result, string Target)> Show(
        string? link, string title, string subject, string text)
    {
        var copy = link is null ? "Copy the text" : "Copy the link";
        var target = await SheetFrame.Show("Share", sheet =>
        [
            Sections.Heading(title.Length > 0 ? title : "Share"),
            Menus.Card("Ways",
                Menus.Action("share", copy, () => sheet.Dismiss(ClipboardMethod)),
                Menus.Action("mail", "Send it by mail", () => sheet.Dismiss(MailMethod))),
        ]);
        var message = string.Join('\n', new[] { text, link }.Where(static part => !string.IsNullOrEmpty(part)));
        var isShared = target switch
        {
            ClipboardMethod => Copy(link ?? text),
            MailMethod => await Mail.ShowPopup(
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
