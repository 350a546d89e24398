using Modules.Audio.Tuner;
using Orvo.Music.Instrument;
using Orvo.Remoting.Storage;

namespace Modules.Init;

/// <summary>The data of a tuning: the path of the packaged file with its chords, and its strings for the
/// tuner.</summary>
public sealed record InstrumentDefinitions(
    TuningType TuningType, string StringDefinition, TunerInstrumentDefinition TunerDefinition);

/// <summary>The content that features need: strumming patterns, instruments and the player of songs.</summary>
public interface IContentConfiguration : IAssetConfiguration
{
    /// <summary>The strumming patterns as JSON text.</summary>
    string StrummingDefinitions { get; }

    /// <summary>Creates the player of songs.</summary>
    Func<SceneObject>? AudioPlayerPrefab { get; }

    /// <summary>Returns the chords of a tuning as MusicXML text.</summary>
    string InstrumentStringDefinitions(TuningType tuningType);

    /// <summary>Returns the strings that the tuner shows for a tuning.</summary>
    TunerInstrumentDefinition TunerDefinition(TuningType tuningType);
}

/// <summary>The sources of songs, pages and pictures, and the instruments.</summary>
public sealed record ContentConfiguration : IModuleConfiguration, IContentConfiguration
{
    public string StrummingDefinitions { get; init; } = "";

    public Func<SceneObject>? AudioPlayerPrefab { get; init; }

    public required IReadOnlyList<InstrumentDefinitions> InstrumentDefinition { get; init; }

    public required AssetProviderObject ImageAssets { get; init; }

    public required AssetProviderObject ContentAssets { get; init; }

    public required AssetProviderObject TemplatesAssets { get; init; }

    public string InstrumentStringDefinitions(TuningType tuningType) =>
        AssetProviderFactory.ReadPackagedText(Find(tuningType).StringDefinition);

    public TunerInstrumentDefinition TunerDefinition(TuningType tuningType) => Find(tuningType).TunerDefinition;

    private InstrumentDefinitions Find(TuningType tuningType)
    {
        if (InstrumentDefinition.FirstOrDefault(d => d.TuningType == tuningType) is { } found)
            return found;
        Log.Warning("Tuning type missing from config: " + tuningType);
        return InstrumentDefinition[0];
    }
}
