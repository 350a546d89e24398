/*
 * Picks by the words of the command line which measurement to run, and passes any further words on
 * to those that take them.
 */
namespace Figures;

internal static class PitchAndChordFigures
{
    public static void Print(string[] args)
    {
        // Patterns match the whole array, so "wave" without a path, an unknown word or no word at
        // all ends in the default set.
        switch (args)
        {
            case ["wave", var path]: FalseNotes.PrintFile(path); break;
            case ["chords"]: ChordAcceptance.Print(); break;
            case ["neighbours"]: SimilarChords.Print(); break;
            case ["reasons"]: StrumDiagnosisFigures.Print(); break;
            case ["rooms"]: TuningWithBackgroundNoise.Print(); break;
            case ["loudspeaker"]: LoudspeakerLeakage.Print(); break;
            case ["songs"]: LoudspeakerLeakage.PrintWholeSongs(); break;
            case ["songs", "second"]: LoudspeakerLeakage.PrintWholeSongs(first: new(102)); break;
            // PageEcho and SongConclusions start this program again with "page" or "ends" among
            // the arguments, so renaming either word here breaks their child processes.
            case ["page", .. var rest]: PageEcho.Print(rest); break;
            case ["ends", .. var rest]: SongConclusions.Print(rest); break;
            case ["cost"]: ClassifierCost.Print(); break;
            default:
                OpenStringAccuracy.Print();
                TuningWithBackgroundNoise.Print();
                FalseNotes.Print();
                ChordAcceptance.Print();
                StrumDiagnosisFigures.Print();
                ClassifierCost.Print();
                break;
        }
    }
}
