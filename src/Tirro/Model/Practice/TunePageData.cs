using Orvo.Persistence;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

/// <summary>The state of the tuner page.</summary>
public sealed record TunePageData
{
    [Persist(Device, "tirro.model.tuner.mode")]
    public TunerMode Mode { get; init; } = TunerMode.Automatic;

    /// <summary>The strings that were tuned since the page was opened.</summary>
    public IReadOnlyCollection<int> TunedStrings { get; init; } = [];

    /// <summary>The index of the string that is tuned now, or -1.</summary>
    public int ActiveString { get; init; }

    public TunerType TunerType { get; init; }

    /// <summary>The URL of the tuner's page.</summary>
    public string? Url { get; init; }
}
