/*
 * Fulfils IAnalyticsService with empty methods, so callers can report events without any effect,
 * once Initialize has registered a recipe for it.
 */
using Modules.Init;

namespace Orvo.Remoting.Analytics;

/// <summary>An analytics service that ignores every call.</summary>
public sealed class LogAnalytics : IAnalyticsService
{
    /// <summary>
    /// Registers a function, not an instance: the constructor runs only when the recipe is invoked.
    /// </summary>
    public static void Initialize() => ServiceManager.AddRecipe(static () => new LogAnalytics());

    public void OnUserIdentityChanged(IUserIdentity? identity) { }

    public void Track(string name, Dictionary<string, object?> parameters, DateTime timestamp) { }

    public void View(string name, DateTime timestamp) { }

    public void Subview(string name, DateTime timestamp) { }

    public void SetSuperParameter(string name, object? value, DateTime timestamp) { }

    public void SetProperty(string name, object? value, DateTime timestamp) { }
}
