namespace Tirro.Shell;

/// <summary>Opens the links of cards.</summary>
internal static class CardLink
{
    /// <summary>Opens a card's link: a page of the application, or a page on the web in the system's browser. For the
    /// latter, analytics learn how long the learner was away.</summary>
    public static void OpenLink(this ContentItemRenderer card, string link, bool isExternal)
    {
        if (link.Length == 0)
            return;
        if (!isExternal || !ExternalUrl.IsAllowed(link))
        {
            RouterSingleton.PushUrl(link);
            return;
        }

        if (card.Object.Get<ExternalUrlHandler>() is null)
            card.Object.Add(new ExternalUrlHandler());
        card.Object.Get<ExternalUrlHandler>()?.OpenUrl(link);
    }
}
