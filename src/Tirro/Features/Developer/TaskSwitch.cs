namespace Modules.UI;

/// <summary>Raises events when the window is minimised and restored, for code that is no part of a scene.</summary>
public static class TaskSwitch
{
    public static event Action? OnEnterForeground
    {
        add => Stage.GetState<State>().Foreground += value;
        remove => Stage.GetState<State>().Foreground -= value;
    }

    public static event Action? OnEnterBackground
    {
        add => Stage.GetState<State>().Background += value;
        remove => Stage.GetState<State>().Background -= value;
    }

    public static void EnterForeground() => Stage.GetState<State>().Foreground?.Invoke();

    public static void EnterBackground() => Stage.GetState<State>().Background?.Invoke();

    /// <summary>Raises the events of <see cref="TaskSwitch"/>. The scene tells it when the window is minimised or
    /// restored.</summary>
    internal sealed class Watcher : BasicBehaviour
    {
        protected override void OnEnterForeground() => EnterForeground();

        protected override void OnEnterBackground() => EnterBackground();
    }

    private sealed class State
    {
        public Action? Foreground { get; set; }

        public Action? Background { get; set; }
    }
}
