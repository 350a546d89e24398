namespace Tirro.Shell;

/// <summary>The name by which pages know it.</summary>
public sealed class SleepBlocker : DisableSleepBehavior;
