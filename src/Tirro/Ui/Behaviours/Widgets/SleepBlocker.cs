namespace Tirro.Shell;

/// <summary>The name under which templates know `DisableSleepBehavior`.</summary>
public sealed class SleepBlocker : DisableSleepBehavior;
