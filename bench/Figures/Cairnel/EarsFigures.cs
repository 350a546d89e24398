/*
 * Chooses the figures to print by the first words of the command line and leaves the work to the
 * class named in each case.
 */
namespace Figures;

internal static class EarsFigures
{
    public static void Print(string[] args)
    {
        // Patterns match the whole list, so `songs` and `songs second` are distinct. Unknown or
        // incomplete arguments end up in the default, which leaves out the neighbours, the
        // loudspeaker, the songs and the page; those run only when asked for.
        switch (args)
        {
            case ["wave", var path]: SteadyNotes.PrintFile(path); break;
            case ["chords"]: Chords.Print(); break;
            case ["neighbours"]: Neighbours.Print(); break;
            case ["reasons"]: Reasons.Print(); break;
            case ["rooms"]: LivingRoom.Print(); break;
            case ["loudspeaker"]: Loudspeaker.Print(); break;
            case ["songs"]: Loudspeaker.PrintWhole(); break;
            case ["songs", "second"]: Loudspeaker.PrintWhole(first: new(102)); break;
            case ["page", .. var rest]: PageEcho.Print(rest); break;
            case ["cost"]: Cost.Print(); break;
            default:
                Tuning.Print();
                LivingRoom.Print();
                SteadyNotes.Print();
                Chords.Print();
                Reasons.Print();
                Cost.Print();
                break;
        }
    }
}
