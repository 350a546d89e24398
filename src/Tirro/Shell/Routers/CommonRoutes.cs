namespace Tirro.Shell;

/// <summary>Registers the URLs that do something without opening a page.</summary>
internal static class CommonRoutes
{
    public static Feature Entry { get; } = new()
    {
        Routes =
        [
            new("popup", static () => new PopupRouter()),
            // Reports by which campaign the learner came, and opens nothing.
            new("idle", static () => new EventRouter()),
            // Lets content and links report taps, but no event that the application reports itself.
            new("event", static () => new AnalyticsEventRouter { ValidEventRegex = [@"^button_[a-z0-9_]+(\?|$)"] }),
        ],
    };
}
