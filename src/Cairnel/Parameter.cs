namespace Cairnel;

/// <summary>The parameters of a pitch classifier by their index.</summary>
public static class Parameter
{
    /// <summary>Read: the energy of MIDI note n is at this index plus n.</summary>
    public const int BinEnergy = 0;

    /// <summary>Read: the pitch that sounds as a MIDI note with fraction; below 0 without one.</summary>
    public const int F0 = 257;

    /// <summary>Read: how loud it is. 100,000 is strong playing near the microphone.</summary>
    public const int TotalEnergy = 258;

    /// <summary>Read: the part of <see cref="TotalEnergy"/> that belongs to the pitch.</summary>
    public const int WinnerEnergy = 259;

    /// <summary>Written: seconds in which the energy of a note rises.</summary>
    public const int Attack = 260;

    /// <summary>Written: seconds in which the energy of a note falls.</summary>
    public const int Decay = 261;

    /// <summary>Written: the lowest MIDI note that is listened for.</summary>
    public const int LowNote = 263;

    /// <summary>Written: the highest MIDI note that is listened for.</summary>
    public const int HighNote = 264;

    /// <summary>Written: 1 if a voice may sing the pitch as well, 0 if only a string may play it.</summary>
    public const int AcceptsVoices = 265;

    /// <summary>Read: the level of the last hop, 1 at full scale.</summary>
    public const int CurrentRmsEnergy = 266;

    /// <summary>Read: how many tones ring of what was struck, overtones as well. 0 while no stroke can be told
    /// from.</summary>
    public const int Tones = 267;

    /// <summary>Read: the pitch of tone i, counted from the lowest, is at this index plus i: a MIDI note with
    /// fraction.</summary>
    public const int TonePitch = 268;

    /// <summary>Read: its power against the strongest one, in decibels, is at this index plus i.</summary>
    public const int ToneLevel = TonePitch + MaxTones;

    /// <summary>Read: seconds since the latest stroke on the strings.</summary>
    public const int SecondsSinceStroke = ToneLevel + MaxTones;

    public const int MaxTones = 24;
}
