using Orvo.UI;

namespace Tirro.Shell;

/// Addresses that belong to no page.
public static class CommonRoutes
{
    public static Feature Feature { get; } = new()
    {
        Routes =
        [
            new("popup", static () => new PopupRouter()),
            // Tells by which campaign the learner has come, and leads nowhere.
            new("idle", static () => new EventRouter()),
        ],
    };
}
