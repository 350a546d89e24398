namespace Engine;

/// What the whole application is told.
public sealed partial class Stage
{
    /// The host ends after the present frame.
    public bool HasQuit { get; private set; }

    public bool IsPaused { get; private set; }

    /// Lets the current frame finish; every behaviour is told, and from then on hears of no pause.
    public void Quit()
    {
        if (HasQuit)
            return;
        HasQuit = true;
        Tell(static b => b.QuitStep());
    }

    /// Minimised or hidden. Frames rest meanwhile.
    public void TellPause(bool paused)
    {
        if (HasQuit || IsPaused == paused)
            return;
        IsPaused = paused;
        if (paused)
            Tell(static b => b.PauseStep(true));
        else
            Tell(static b => b.PauseStep(false));
    }

    /// Losing the focus pauses nothing.
    public void TellFocus(bool focused)
    {
        if (focused)
            Tell(static b => b.FocusStep(true));
        else
            Tell(static b => b.FocusStep(false));
    }

    /// Every behaviour of an active object, switched on or not.
    private void Tell(Action<Behaviour> notice)
    {
        foreach (var scene in Scenes.Loaded.ToArray())
            foreach (var root in scene.Roots.ToArray())
                foreach (var behaviour in root.GetAllBelow<Behaviour>())
                    if (behaviour.Exists)
                        Engine.Steps.Run(behaviour, notice);
    }
}
