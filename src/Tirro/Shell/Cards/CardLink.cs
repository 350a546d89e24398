using Tirro.Browser;
using Tirro.Shell;

namespace Tirro.Learning;

/// Where a card leads.
internal static class CardLink
{
    /// An address of the world outside opens there, and it is noted how long the learner was away.
    public static void Follow(this ContentItemRenderer card, string link, bool isExternal)
    {
        if (link.Length == 0)
            return;
        if (!isExternal || !Address.MayLeave(link))
        {
            RouterSingleton.PushUrl(link);
            return;
        }

        if (card.Object.Get<ExternalUrlHandler>() is null)
            card.Object.Add(new ExternalUrlHandler());
        card.Object.Get<ExternalUrlHandler>()?.OpenUrl(link);
    }
}
