using Orvo.UI;

namespace Tirro.Shell;

/// Addresses that belong to no page.
public static class CommonRoutes
{
    /// A campaign tells where the learner comes from, and leads nowhere.
    private const string Idle = "idle";

    public static Feature Feature { get; } = new() { Routes = [new(Idle, static () => new EventRouter())] };
}
