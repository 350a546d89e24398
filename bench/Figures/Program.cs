using Figures;

// Prints what is measured in the running program. Goals stand beside each kind.
// Figures KIND [what it takes]
var rest = args.Skip(1).ToArray();
switch (args.FirstOrDefault())
{
    case "start": StartFigures.Print(rest); break;
    case "openings": OpeningsFigures.Print(rest); break;
    case "pages": PagesFigures.Print(rest); break;
    case "moments": MomentsFigures.Print(rest); break;
    case "hands": HandsFigures.Print(rest); break;
    case "songs": SongsFigures.Print(rest); break;
    case "marks": MarksFigures.Print(rest); break;
    case "frames": FramesFigures.Print(rest); break;
    case "sound": SoundFigures.Print(rest); break;
    case "ears": EarsFigures.Print(rest); break;
    case "tuner": TunerFigures.Print(rest); break;
    case "devices": await DevicesFigures.Print(rest); break;
    case "server": await ServerFigures.Print(rest); break;
    case "workflows": WorkflowFigures.Print(rest); break;
    default:
        Console.WriteLine(
            "Figures start | openings | pages | moments | hands | songs | marks | frames | sound | ears | tuner"
            + " | devices | server | workflows");
        break;
}
