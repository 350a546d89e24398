namespace Tirro.Shell;

/// <summary>Addresses that belong to no page.</summary>
internal static class CommonRoutes
{
    public static Feature Entry { get; } = new()
    {
        Routes =
        [
            new("popup", static () => new PopupRouter()),
            // Tells by which campaign the learner has come, and leads nowhere.
            new("idle", static () => new EventRouter()),
            // Content and links report what was tapped, and nothing that the application itself reports.
            new("event", static () => new AnalyticsEventRouter { ValidEventRegex = [@"^button_[a-z0-9_]+(\?|$)"] }),
        ],
    };
}
