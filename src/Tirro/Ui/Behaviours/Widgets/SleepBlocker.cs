namespace Tirro.Shell;

/// The name by which pages know it.
public sealed class SleepBlocker : DisableSleepBehavior;
