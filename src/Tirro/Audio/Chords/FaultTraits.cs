namespace Modules.Audio.Chords;

/// <summary>The properties of a fault that matter when faults are compared, counted or explained to the
/// learner.</summary>
/// <param name="SameSoundFault">The fault that sounds the same as this one, or this one itself. The diagnosis needn't
/// tell the two apart.</param>
/// <param name="SameAdviceFault">The fault for which the same advice helps, or this one itself. Both are counted
/// together over all chords of a song.</param>
internal sealed record FaultTraits(StrumFault SameSoundFault, StrumFault SameAdviceFault)
{
    private static readonly Dictionary<StrumFault, FaultTraits> TraitsByFault = new()
    {
        [StrumFault.OutOfTune] = new(StrumFault.OutOfTune) { IsOutOfTune = true, OffersTuner = true },
        [StrumFault.StringOutOfTune] =
            new(StrumFault.StringOutOfTune) { IsOutOfTune = true, OffersTuner = true, NamesString = true },
        [StrumFault.OpenString] = new(StrumFault.StringOutOfTune, StrumFault.OpenStrings),
        [StrumFault.LowString] = new(StrumFault.StringOutOfTune, StrumFault.LowString) { OffersTuner = true },
        [StrumFault.QuietString] = new(StrumFault.QuietString) { NamesString = true },
        [StrumFault.TouchedString] = new(StrumFault.QuietString) { NamesString = true },
        [StrumFault.OtherG] = new(StrumFault.QuietString, StrumFault.OtherG) { OffersTuner = true, NamesString = true },
        [StrumFault.NoLowG] = new(StrumFault.NoLowG, StrumFault.OtherG) { OffersTuner = true, NamesString = true },
    };

    private FaultTraits(StrumFault fault) : this(fault, fault) { }

    /// <summary>Whether the strings have to be tuned first.</summary>
    public bool IsOutOfTune { get; private init; }

    /// <summary>Whether the advice has a button that opens the tuner, where the tuning can also be changed.</summary>
    public bool OffersTuner { get; private init; }

    /// <summary>Whether the advice names the string.</summary>
    public bool NamesString { get; private init; }

    /// <summary>Finds the properties of a fault. A fault without an entry is only similar to itself.</summary>
    public static FaultTraits Of(StrumFault fault) => TraitsByFault.GetValueOrDefault(fault) ?? new(fault);
}
