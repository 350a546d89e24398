/*
 * Keeps the steps of components in line with the flags of their tree. Refresh and End for a tree
 * first mark its objects and collect their components, parents before children, and then run the
 * steps from that list; Begin and the component overloads handle a single one. Woken, On and
 * Exists record how far a component has come, so repeated calls don't run a step twice. Steps run
 * through Guard, which logs an exception and lets the remaining components continue.
 */
namespace Engine;

/// Runs the life steps of components when trees become active, inactive or end.
internal static class Life
{
    /// Lists in use while a tree is walked; steps may change the tree, and may activate other trees.
    private static readonly Stack<List<Component>> Spare = new();

    /// Brings a tree in line with its flags: wake for all of it first, then enable in the same order.
    public static void Refresh(SceneObject target)
    {
        // A root counts as active only in a scene, a child only under an active parent: a child
        // with Active set under an inactive parent yields false.
        var active = target is { Active: true, Exists: true } &&
            (target.Parent is { } parent ? parent.ActiveInTree : target.Scene is not null);
        if (target.ActiveInTree == active)
            return;

        var components = Spare.TryPop(out var spare) ? spare : [];
        Mark(target, active, components);
        if (active)
        {
            // Wake checks the flags again for each component, so those that an earlier step
            // deactivated or destroyed are passed over.
            foreach (var component in components)
                Wake(component);
            foreach (var component in components)
                Refresh(component);
            Stage.Current?.Layout.MarkOrder(target);
        }
        else
        {
            Stage.Current?.Layout.MarkOrder(target);
            Stage.Current?.Routines.StopBelow(components);
            foreach (var component in components)
                Refresh(component);
        }

        components.Clear();
        Spare.Push(components);
    }

    public static void Begin(Component component)
    {
        Wake(component);
        Refresh(component);
    }

    public static void Refresh(Component component)
    {
        var on = component is { ActiveAndEnabled: true, Exists: true };
        // What was destroyed while it woke never comes to life.
        if (component.On == on || on && component.Object.Doomed)
            return;
        // Set before the step runs, so a nested Refresh from inside EnableStep sees the component
        // as on and can run its disable step.
        component.On = on;
        if (on)
        {
            (component as Behaviour)?.EnterFrames();
            Guard(component, static c => c.EnableStep());
        }
        else
        {
            (component as Behaviour)?.LeaveFrames();
            Guard(component, static c => c.DisableStep());
        }
    }

    /// Disable and destroy steps of a whole tree, which then counts as missing.
    public static void End(SceneObject target)
    {
        if (!target.Exists)
            return;
        var components = new List<Component>();
        // Inactive children are included, since their components may have woken earlier and then
        // still need the destroy step.
        Mark(target, false, components, withInactive: true);
        Stage.Current?.Routines.StopBelow(components);
        foreach (var component in components)
            Refresh(component);
        foreach (var component in components)
            End(component);
        MarkEnded(target);
    }

    public static void End(Component component)
    {
        if (!component.Exists)
            return;
        // Refresh wouldn't do here: a component that ends on its own may still count as active and
        // enabled. In a tree that ends, On is normally false by now.
        if (component.On)
        {
            component.On = false;
            (component as Behaviour)?.LeaveFrames();
            Guard(component, static c => c.DisableStep());
        }

        if (component.Woken)
            Guard(component, static c => c.DestroyStep());
        component.Exists = false;
    }

    private static void Wake(Component component)
    {
        if (component.Woken || !component.Exists || component.Object is not { ActiveInTree: true, Doomed: false })
            return;
        // Set first, so a wake step that throws isn't repeated; the component can still be enabled
        // afterwards.
        component.Woken = true;
        Guard(component, static c => c.WakeStep());
    }

    private static void Mark(SceneObject target, bool active, List<Component> components, bool withInactive = false)
    {
        target.ActiveInTree = active;
        components.AddRange(target.Components);
        foreach (var child in target.Children)
            if (withInactive || child.Active)
                Mark(child, active, components, withInactive);
    }

    private static void MarkEnded(SceneObject target)
    {
        target.Exists = false;
        foreach (var child in target.Children)
            MarkEnded(child);
    }

    private static void Guard(Component component, Action<Component> step)
    {
        try
        {
            step(component);
        }
        catch (Exception error)
        {
            LogOutput.WriteException(error, component.ToString());
        }
    }
}
