namespace Tirro.UI;

/// <summary>Keeps the screen on, like <see cref="DisableSleepBehavior"/>. Templates use this name.</summary>
public sealed class SleepBlocker : DisableSleepBehavior;
