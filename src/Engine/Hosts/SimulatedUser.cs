namespace Engine;

/// <summary>Simulates a user for tests, who points, types, handles the window and plays into the microphone. Positions
/// are surface pixels with the origin at the bottom left. The pointer with the id 0 is the mouse, others are
/// fingers.</summary>
public static class SimulatedUser
{
    /// <summary>How many frames an object that has just appeared gets to reach its final position.</summary>
    private const int FramesToArrive = 40;

    public static void Press(this HeadlessHost host, Vector2 position, int id = 0) =>
        host.Post(PointerPhase.Pressed, position, id);

    public static void MoveTo(this HeadlessHost host, Vector2 position, int id = 0) =>
        host.Post(PointerPhase.Moved, position, id);

    public static void Release(this HeadlessHost host, Vector2 position, int id = 0) =>
        host.Post(PointerPhase.Released, position, id);

    public static void Click(this HeadlessHost host, Vector2 position)
    {
        host.MoveTo(position);
        host.Press(position);
        host.Release(position);
    }

    /// <summary>Clicks in the middle of the object with this name, as soon as it is shown.</summary>
    public static void Click(this HeadlessHost host, string name) => host.Click(host.FindMiddle(name));

    /// <summary>Runs frames until an object with this name is shown.</summary>
    public static SceneObject WaitFor(this HeadlessHost host, string name)
    {
        host.StepUntil(() => host.Stage.Scenes.Find(name) is not null, expected: $"\"{name}\"");
        return host.Find(name);
    }

    /// <summary>Drags from one position to another in the given number of frames.</summary>
    public static void Drag(this HeadlessHost host, Vector2 from, Vector2 to, int frames = 10)
    {
        host.Press(from);
        for (var i = 1; i <= frames; i++)
            host.MoveTo(Vector2.Lerp(from, to, (float)i / frames));
        host.Release(to);
    }

    public static void TurnWheel(this HeadlessHost host, Vector2 position, float notches)
    {
        host.Capture();
        host.Stage.Pointers.Post(new(PointerPhase.Scrolled, position, 0, new(0, notches)));
        host.Step();
    }

    public static void PressKey(this HeadlessHost host, Key key, KeyModifiers modifiers = KeyModifiers.None)
    {
        host.Capture();
        host.Stage.Keys.Post(new KeyPress(key, modifiers));
        host.Step();
    }

    public static void Type(this HeadlessHost host, string text)
    {
        host.Stage.Keys.PostText(text);
        host.Step();
    }

    /// <summary>Sends text that an input method hasn't finished yet.</summary>
    public static void Compose(this HeadlessHost host, string text)
    {
        host.Stage.Keys.PostComposition(text);
        host.Step();
    }

    /// <summary>Returns the middle of the object with this name, in surface pixels. If there is no such object yet,
    /// runs frames until it has appeared and reached its final position.</summary>
    public static Vector2 FindMiddle(this HeadlessHost host, string name)
    {
        if (host.Stage.Scenes.Find(name) is null)
        {
            host.WaitFor(name);
            host.Step(FramesToArrive);
        }

        var rect = host.Find(name).Rect;
        return Vector2.Transform((rect.Min + rect.Max) / 2, rect.ToWorld);
    }

    /// <summary>Returns the first active object with this name in all scenes, and throws if there is none.</summary>
    public static SceneObject Find(this HeadlessHost host, string name) => host.Stage.Scenes.Find(name) ??
        throw new InvalidOperationException($"No active object is named \"{name}\".");

    public static void Resize(this HeadlessHost host, int width, int height, float density = 1) =>
        host.PostAndStep(s => s.ResizeSurface(width, height, density));

    public static void Pause(this HeadlessHost host) => host.PostAndStep(static s => s.NotifyPause(true));

    public static void Resume(this HeadlessHost host) => host.PostAndStep(static s => s.NotifyPause(false));

    public static void Focus(this HeadlessHost host, bool focused) => host.PostAndStep(s => s.NotifyFocus(focused));

    public static void OpenLink(this HeadlessHost host, string link) => host.PostAndStep(s => s.NotifyLink(link));

    public static void Quit(this HeadlessHost host) => host.PostAndStep(static s => s.Quit());

    /// <summary>Plays a sound file into the microphone, and then silence. Only its first channel counts, and it must
    /// have the microphone's rate.</summary>
    public static void PlayIntoMicrophone(this HeadlessHost host, string file)
    {
        var clip = SoundClip.Decode(File.ReadAllBytes(file));
        Contract.Precondition(clip.Rate == Microphone.Rate, "The microphone has another rate.");
        var samples = new float[clip.Frames];
        for (var i = 0; i < samples.Length; i++)
            samples[i] = clip.Samples[i * clip.Channels];
        host.PlayIntoMicrophone(samples);
    }

    private static void Post(this HeadlessHost host, PointerPhase phase, Vector2 position, int id)
    {
        // Draws first, since users point only at what they see.
        host.Capture();
        host.Stage.Pointers.Post(new(phase, position, id));
        host.Step();
    }
}
