using Modules.Audio.Tuner;

namespace Tirro.Model;

/// One tuning to choose from, as its card shows it.
public sealed record UkuleleTuning(
    TuningType tuningType, string title, string subtitle, IReadOnlyList<string> strings, string color);
