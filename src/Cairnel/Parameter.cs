namespace Cairnel;

/// <summary>The indices of a pitch classifier's parameters.</summary>
public static class Parameter
{
    /// <summary>Read-only: the energy of MIDI note n, at this index plus n.</summary>
    public const int BinEnergy = 0;

    /// <summary>Read-only: the pitch as a MIDI note with a fraction; negative if there is none.</summary>
    public const int F0 = 257;

    /// <summary>Read-only: the energy of the sound. Strong playing near the microphone has 100,000.</summary>
    public const int TotalEnergy = 258;

    /// <summary>Read-only: the part of <see cref="TotalEnergy"/> that belongs to the pitch.</summary>
    public const int WinnerEnergy = 259;

    /// <summary>The seconds in which the energy of a note rises.</summary>
    public const int Attack = 260;

    /// <summary>The seconds in which the energy of a note falls.</summary>
    public const int Decay = 261;

    /// <summary>The lowest MIDI note that is detected.</summary>
    public const int LowNote = 263;

    /// <summary>The highest MIDI note that is detected.</summary>
    public const int HighNote = 264;

    /// <summary>1 if voices are detected as well, 0 for strings only.</summary>
    public const int AcceptsVoices = 265;

    /// <summary>Read-only: the root mean square of the last hop.</summary>
    public const int CurrentRmsEnergy = 266;

    /// <summary>Read-only: the number of tones of the latest strum, including overtones. It is 0 while no strum can be
    /// judged.</summary>
    public const int ToneCount = 267;

    /// <summary>Read-only: the pitch of tone i, from the lowest, at this index plus i. It is a MIDI note with a
    /// fraction.</summary>
    public const int TonePitch = 268;

    /// <summary>Read-only: the level of tone i, at this index plus i, in dB below the strongest.</summary>
    public const int ToneLevel = TonePitch + MaxTones;

    /// <summary>Read-only: the seconds since the latest strum.</summary>
    public const int SecondsSinceStrum = ToneLevel + MaxTones;

    /// <summary>Read-only: 1 while firm strums may be missed, since the application's own song comes out of a
    /// loudspeaker. It is too loud, or it isn't known yet how it sounds in the room.</summary>
    public const int IsDrowned = SecondsSinceStrum + 1;

    /// <summary>Read-only: 1 if only overtones of the pitch sound. Far from a string's pitch, these are several strings
    /// at once.</summary>
    public const int LacksFundamental = IsDrowned + 1;

    /// <summary>The number of results that can be read, from <see cref="BinEnergy"/> on.</summary>
    internal const int ResultCount = LacksFundamental + 1;

    public const int MaxTones = 24;
}
