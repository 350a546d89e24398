namespace Figures;

/// <summary>What a learner meets at the tuner. Goals: 2 cents off is in tune within a second, 8 cents off never is;
/// nothing but a string ever is; the needle moves within 0.15 s of the pluck; listening takes less than 10 % of a core.
/// Tuner [strings | noise | wave FILE | cost]</summary>
internal static class TunerFigures
{
    public static void Print(string[] args)
    {
        switch (args)
        {
            case ["strings"]: Strings.Print(); break;
            case ["noise"]: OtherSounds.Print(); break;
            case ["wave", var path]: OtherSounds.PrintFile(path); break;
            case ["cost"]: TunerCost.Print(); break;
            default:
                Strings.Print();
                OtherSounds.Print();
                TunerCost.Print();
                break;
        }
    }
}
