namespace Cairnel;

/// The parameters of a pitch classifier by their index.
public static class Parameter
{
    /// Read: the energy of MIDI note n is at this index plus n.
    public const int BinEnergy = 0;

    /// Read: the pitch that sounds as a MIDI note with fraction; below 0 without one.
    public const int F0 = 257;

    /// Read: how loud it is. 100,000 is strong playing near the microphone.
    public const int TotalEnergy = 258;

    /// Read: the part of <see cref="TotalEnergy"/> that belongs to the pitch.
    public const int WinnerEnergy = 259;

    /// Written: seconds in which the energy of a note rises.
    public const int Attack = 260;

    /// Written: seconds in which the energy of a note falls.
    public const int Decay = 261;

    /// Written: the lowest MIDI note that is listened for.
    public const int LowNote = 263;

    /// Written: the highest MIDI note that is listened for.
    public const int HighNote = 264;

    /// Read: the level of the last hop, 1 at full scale.
    public const int CurrentRmsEnergy = 266;
}
