namespace Figures;

/// <summary>Measures the tuner. Goals: a string 2 cents off is reported as tuned within a second, and one 8 cents off
/// never; other sounds tune no string; the needle moves within 0.15 s; less than 10 % of a core. Arguments: [strings |
/// noise | wave FILE | cost]</summary>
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
