namespace Modules.UI;

using Orvo.Core;

/// <summary>Tells whoever is no part of a scene that the window was minimised, or is there again.</summary>
public static class TaskSwitch
{
    public static event Action? OnEnterForeground
    {
        add => Stage.Of<Handlers>().Foreground += value;
        remove => Stage.Of<Handlers>().Foreground -= value;
    }

    public static event Action? OnEnterBackground
    {
        add => Stage.Of<Handlers>().Background += value;
        remove => Stage.Of<Handlers>().Background -= value;
    }

    public static void EnterForeground() => Stage.Of<Handlers>().Foreground?.Invoke();

    public static void EnterBackground() => Stage.Of<Handlers>().Background?.Invoke();

    /// <summary>Hears it in the scene.</summary>
    internal sealed class Watcher : BasicBehaviour
    {
        protected override void OnEnterForeground() => EnterForeground();

        protected override void OnEnterBackground() => EnterBackground();
    }

    private sealed class Handlers
    {
        public Action? Foreground { get; set; }

        public Action? Background { get; set; }
    }
}
