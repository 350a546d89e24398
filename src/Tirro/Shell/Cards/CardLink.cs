using Tirro.Browser;
using Tirro.Shell;

namespace Tirro.Learning;

/// <summary>Where a card leads.</summary>
internal static class CardLink
{
    /// <summary>An address of the world outside opens there, and it is noted how long the learner was away.</summary>
    public static void Follow(this ContentItemRenderer card, string link, bool isExternal)
    {
        if (link.Length == 0)
            return;
        if (!isExternal || !Address.IsAllowed(link))
        {
            RouterSingleton.PushUrl(link);
            return;
        }

        if (card.Object.Get<ExternalUrlHandler>() is null)
            card.Object.Add(new ExternalUrlHandler());
        card.Object.Get<ExternalUrlHandler>()?.OpenUrl(link);
    }
}
