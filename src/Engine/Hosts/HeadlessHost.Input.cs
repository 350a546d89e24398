namespace Engine;

/// <summary>What a person does, at surface points with the origin at the bottom left, or at an object by its
/// name.</summary>
public sealed partial class HeadlessHost
{
    public void Press(Vector2 place, int id = 0) => Post(PointerPhase.Pressed, place, id);

    public void MoveTo(Vector2 place, int id = 0) => Post(PointerPhase.Moved, place, id);

    public void Release(Vector2 place, int id = 0) => Post(PointerPhase.Released, place, id);

    public void Click(Vector2 place)
    {
        MoveTo(place);
        Press(place);
        Release(place);
    }

    /// <summary>In the middle of the object with this name, as soon as it is shown.</summary>
    public void Click(string name) => Click(MiddleOf(name));

    /// <summary>Until an object with this name is shown: what other threads bring takes as long as it takes.</summary>
    public SceneObject WaitFor(string name)
    {
        StepUntil(() => Stage.Scenes.Find(name) is not null);
        return Find(name);
    }

    /// <summary>From one place to another in so many frames.</summary>
    public void Drag(Vector2 from, Vector2 to, int frames = 10)
    {
        Press(from);
        for (var i = 1; i <= frames; i++)
            MoveTo(Vector2.Lerp(from, to, (float)i / frames));
        Release(to);
    }

    public void Wheel(Vector2 place, float notches)
    {
        Look();
        Stage.Pointers.Post(new(PointerPhase.Scrolled, place, 0, new(0, notches)));
        Step();
    }

    public void Key(Key key, KeyModifiers modifiers = KeyModifiers.None)
    {
        Look();
        Stage.Keys.Post(new KeyPress(key, modifiers));
        Step();
    }

    public void Type(string text)
    {
        Stage.Keys.PostText(text);
        Step();
    }

    /// <summary>What an input method shows before it is done.</summary>
    public void Compose(string text)
    {
        Stage.Keys.PostComposition(text);
        Step();
    }

    /// <summary>As soon as it is shown.</summary>
    public Vector2 MiddleOf(string name)
    {
        var rect = WaitFor(name).Rect;
        return Vector2.Transform((rect.Min + rect.Max) / 2, rect.ToWorld);
    }

    /// <summary>The first active object with this name, in all scenes.</summary>
    public SceneObject Find(string name) => Stage.Scenes.Find(name) ??
        throw new InvalidOperationException($"No active object is named \"{name}\".");

    private void Post(PointerPhase phase, Vector2 place, int id)
    {
        // Whoever points at something sees it.
        Look();
        Stage.Pointers.Post(new(phase, place, id));
        Step();
    }
}
