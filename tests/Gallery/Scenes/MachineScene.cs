using static Gallery.Parts;

namespace Gallery;

/// <summary>The services of the host: window orientation, minimising and quitting.</summary>
public static class MachineScene
{
    public static SceneObject Build()
    {
        var host = Stage.Running.Host;
        var told = new TextLabel { Style = Theme.Text("Body 1"), Colour = Theme.Colour("text-primary") };
        return new SceneObject("Machine")
        {
            new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") }, new Notices { Shown = told },
            Button("Portrait", 20, () => host.RequestOrientation(SurfaceOrientation.Portrait)),
            Button("Landscape", 84, () => host.RequestOrientation(SurfaceOrientation.Landscape)),
            Button("Any shape", 148, () => host.RequestOrientation(SurfaceOrientation.Any)),
            Button("Open a web page", 212, () => host.OpenUrl("https://example.org")),
            Button("End", 276, () => Stage.Running.Quit()),
            new SceneObject("Told") { At(20, 350, 372, 400), told },
        };
    }

    private sealed class Notices : Behaviour
    {
        public required TextLabel Shown { get; set; }

        protected override void StartStep() => Shown.Text = Stage.Running.Host.Device.System + "\n";

        protected override void PauseStep(bool paused) => Tell(paused ? "Hidden" : "Back");

        protected override void FocusStep(bool focused) => Tell(focused ? "In front" : "Behind others");

        private void Tell(string notice) => Shown.Text += notice + "\n";
    }
}
