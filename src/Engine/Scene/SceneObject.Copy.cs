namespace Engine;

public sealed partial class SceneObject
{
    /// <summary>Shows a live object a second time, with its present texts and colours; new objects come from a
    /// template. The components are made anew and take over the public members. References and bindings inside the tree
    /// point inside the copy; listeners that code has added stay behind. The copy stands below the parent, or beside
    /// the original: where that one does in its parent, or on the screen.</summary>
    public SceneObject Copy(SceneObject? parent = null, bool keepPlace = false)
    {
        var copy = new Copier().Copy(this);
        copy.Name = Name + "(Clone)";
        parent ??= Parent;
        if (keepPlace && parent is not null)
        {
            var place = Rect.ToWorld;
            // Placed before it comes to life.
            copy._active = false;
            parent.Add(copy);
            copy.Rect.MoveTo(place);
            copy.Active = _active;
        }
        else if (parent is not null)
        {
            parent.Add(copy);
        }
        else
        {
            (Scene ?? Stage.Running.Scenes.Active).Add(copy);
        }

        return copy;
    }
}
