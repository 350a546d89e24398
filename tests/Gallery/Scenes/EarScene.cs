/*
 * Connects a tuner to labels and a bar graph that show what it hears. The native tuner is the
 * engine of the logic object, whose events update the note and certainty labels, while two further
 * components read out pitch and energy. The tuner, the visualizer and the bar widths all rest on
 * the same two note limits. The Listen button switches the microphone consent on and off.
 */
using Modules.Audio;
using Modules.Audio.Tuner;
using Tirro.EarTraining;
using static Gallery.Parts;
using Kit = Tirro.UI.Parts;

namespace Gallery;

/// <summary>The analysis of the microphone: the note, its certainty, and the energy of all notes.</summary>
public static class EarScene
{
    private const float Width = 372;
    /// <summary>
    /// Both limits are included, so 48 to 84 makes 37 notes; Bar divides the width by that number.
    /// </summary>
    private const int LowNote = 48;
    private const int HighNote = 84;

    public static SceneObject Build()
    {
        // Called before the tuner is created; keep this order.
        Modules.Audio.Cairnel.Begin();
        NativeTuner tuner = new() { DefaultLowNote = LowNote, DefaultHighNote = HighNote };
        NativeTunerLogic logic =
            new() { Engine = tuner, StringSelectionMode = TunerLogicBase.StringSelection.Automatic };
        var (heard, sure) = (Kit.Label("–", "Display"), Kit.Label("", "Body 1", "text-secondary"));
        logic.OnPitchDetected.AddListener(pitch => heard.Text = $"{pitch:F2}");
        logic.OnTuningEnded.AddListener(() => heard.Text = "–");
        // A negative confidence is raised to zero, so the label never shows a percentage below 0.
        logic.OnPitchConfidenceChanged.AddListener(value => sure.Text = $"{Math.Max(0, value):P0} sure");
        var (pitch, energy) = (Kit.Label("", "Caption 1"), Kit.Label("", "Caption 1"));
        SceneObject graph = new("Notes") { At(20, 300, Width, 320) };
        return new("Ear")
        {
            new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") }, tuner, logic,
            new PitchDetectorDebug { PitchText = pitch, EnergyText = energy },
            new TunerVisualizer
            {
                Tuner = tuner, LowNote = LowNote, HighNote = HighNote, BarGraph = graph, BarPrefab = () => Bar(graph),
            },
            Text("Ear", "Heading 2", 20, 24),
            Button(
                "Listen", 80, () => Stage.Running.MicrophoneConsent.IsGiven = !Stage.Running.MicrophoneConsent.IsGiven),
            new SceneObject("Heard") { At(20, 152, Width, 60), heard },
            new SceneObject("Sure") { At(20, 220, Width, 24), sure }, graph,
            new SceneObject("Pitch") { At(20, 640, Width, 24), pitch },
            new SceneObject("Energy") { At(20, 668, Width, 72), energy },
        };
    }

    /// <summary>
    /// The place comes from the number of bars already in the graph, so each bar must be added
    /// before the next is made, or both land on the same spot. With two bars present, the third
    /// starts at about 20.1.
    /// </summary>
    private static SceneObject Bar(SceneObject graph)
    {
        const float step = Width / (HighNote - LowNote + 1);
        return new("Note")
        {
            new RectNode
            {
                // Anchored to the full height of the graph at its left edge. Taking 2 off the step
                // leaves a gap between bars.
                AnchorMin = Vector2.Zero, AnchorMax = new(0, 1), Pivot = Vector2.Zero,
                Position = new(graph.Children.Count * step, 0), SizeDelta = new(step - 2, 0),
            },
            new RoundedImage { Radius = 2, Colour = Theme.Colour("accent1") },
        };
    }
}
