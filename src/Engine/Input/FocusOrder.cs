namespace Engine;

/// <summary>Finds the control that a key moves the focus to, in the order of the objects. Controls that a pointer
/// couldn't reach are left out.</summary>
internal static class FocusOrder
{
    /// <summary>Logical pixels between the edge of a view and what was scrolled into it.</summary>
    private const float Margin = 24;

    /// <summary>Moves the focus to the next or the previous control. A row counts as one control, and is entered at the
    /// control that had the focus there last.</summary>
    public static void MoveFocus(Stage stage, int step)
    {
        foreach (var list in stage.Scenes.FindAll<IVirtualList>())
            list.ShowEnds();
        var row = FindRow(stage.Keys.FocusPosition);
        var next = ControlsFrom(stage, step).FirstOrDefault(control => row is null || FindRow(control) != row);
        if (stage.Keys.FocusPosition is null && stage.Keys.FormerView is { Exists: true, ActiveAndEnabled: true } view)
            next = ControlsFrom(stage, step).FirstOrDefault(control => IsVisibleIn(view, (Component)control)) ?? next;
        if (FindRow(next)?.Current is Component { Exists: true } current && IsUsable(stage, current))
            next = (IFocusable)current;
        GiveFocus(stage, next);
    }

    /// <summary>Handles a key that no control has used. It moves the focus along a row, or scrolls the page around the
    /// focused control or, without one, in the middle of the surface.</summary>
    public static void HandleUnusedKey(Stage stage, KeyPress key)
    {
        if (key.Modifiers != KeyModifiers.None)
            return;
        if (FindRow(stage.Keys.Focused) is { } row && row.StepOf(key.Key) is var step and not 0)
        {
            var next = ControlsFrom(stage, step).FirstOrDefault();
            if (FindRow(next) == row)
                GiveFocus(stage, next);
            return;
        }

        var focused = stage.Keys.Focused is Component control && IsReachable(stage, control) ? control.Object : null;
        var view = NearestVerticalView(focused)
            ?? NearestVerticalView(stage.Renderer.HitTest(stage.Surface.Size / 2)?.Object);
        view?.ScrollByKey(key.Key);

        static ScrollView? NearestVerticalView(SceneObject? target) =>
            ViewsFrom(target).FirstOrDefault(static view => view.Vertical);
    }

    /// <summary>Whether a pointer could reach the control, perhaps after scrolling. False for a control below a popup
    /// or outside the surface.</summary>
    public static bool IsReachable(Stage stage, Component control)
    {
        var (target, point) = (control.Object, control.Rect.WorldMiddle);
        var isScrolledAway = false;
        foreach (var view in ViewsAbove(target))
        {
            if (!view.IsVisibleAt(point))
            {
                target = view.Object;
                point = view.Viewport.WorldMiddle;
                isScrolledAway = true;
            }
        }

        if (point != Vector2.Clamp(point, Vector2.Zero, stage.Surface.Size))
            return false;
        var hit = stage.Renderer.HitTest(point)?.Object;
        // A view may be empty in the middle: then there is the page that it stands on, or nothing.
        return hit is null
            ? isScrolledAway
            : hit == target || hit.IsBelow(target) || (isScrolledAway && target.IsBelow(hit));
    }

    /// <summary>Returns the control below an object that stands at a point of the surface, or null. Of several, it is
    /// the one whose middle is nearest.</summary>
    public static IFocusable? FindControlAt(SceneObject root, Vector2 point) =>
        root.GetAllBelow<IFocusable>()
            .Where(control => control.CanFocus && ((Component)control).Rect.Contains(point))
            .MinBy(control => Vector2.DistanceSquared(((Component)control).Rect.WorldMiddle, point));

    /// <summary>Returns the controls that can have the focus, in their order, beginning after the current one. After
    /// the last one, the first follows.</summary>
    private static IEnumerable<IFocusable> ControlsFrom(Stage stage, int step)
    {
        var controls = stage.Scenes.FindAll<IFocusable>();
        var index = stage.Keys.FocusPosition is { } position ? controls.IndexOf(position) : -1;
        if (index < 0 && step < 0)
            index = controls.Count;
        for (var tries = 0; tries < controls.Count; tries++)
        {
            index = (index + step + controls.Count) % controls.Count;
            if (controls[index] is Component control && IsUsable(stage, control))
                yield return controls[index];
        }
    }

    private static bool IsUsable(Stage stage, Component control) =>
        control is IFocusable { CanFocus: true } && IsReachable(stage, control);

    private static bool IsVisibleIn(ScrollView view, Component control) =>
        control.Object.IsBelow(view.Object) && view.IsVisibleAt(control.Rect.WorldMiddle);

    private static void GiveFocus(Stage stage, IFocusable? next)
    {
        if (next is not Component control)
            return;
        FindRow(next)?.Current = next;
        stage.Keys.Focus(next);
        foreach (var view in ViewsAbove(control.Object))
            view.Reveal(control.Rect, Margin);
    }

    private static FocusRow? FindRow(IFocusable? control) => (control as Component)?.Object.GetAbove<FocusRow>();

    /// <summary>Returns the scroll view of the page around an object, not that of a row in the page.</summary>
    internal static ScrollView? FindPageView(SceneObject target) =>
        ViewsAbove(target).FirstOrDefault(static view => view.Vertical);

    /// <summary>Returns the scroll views around an object, the nearest first.</summary>
    private static IEnumerable<ScrollView> ViewsAbove(SceneObject target) => ViewsFrom(target.Parent);

    /// <summary>Returns the scroll views on an object and around it, the nearest first.</summary>
    private static IEnumerable<ScrollView> ViewsFrom(SceneObject? target)
    {
        for (var ancestor = target; ancestor is not null; ancestor = ancestor.Parent)
        {
            if (ancestor.Get<ScrollView>() is { ActiveAndEnabled: true } view)
                yield return view;
        }
    }
}
