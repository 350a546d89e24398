namespace Modules.Audio.Chords;

/// <summary>What a fault means to the code that compares, counts or explains it.</summary>
/// <param name="Sound">The fault that sounds alike. The two aren't rivals: whichever is nearer is true enough.</param>
/// <param name="Advice">The fault against which the same advice helps. From chord to chord one mistake has several
/// names.</param>
internal sealed record FaultMeaning(StrumFault Sound, StrumFault Advice)
{
    private static readonly Dictionary<StrumFault, FaultMeaning> Meanings = new()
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

    private FaultMeaning(StrumFault fault) : this(fault, fault) { }

    /// <summary>The strings have to be tuned before anything else.</summary>
    public bool IsOutOfTune { get; private init; }

    /// <summary>The tuner helps, or another choice of tuning, which is made there.</summary>
    public bool OffersTuner { get; private init; }

    /// <summary>The advice is about one string, and differs from string to string.</summary>
    public bool NamesString { get; private init; }

    /// <summary>Faults without an entry stand for themselves.</summary>
    public static FaultMeaning Of(StrumFault fault) => Meanings.GetValueOrDefault(fault) ?? new(fault);
}
