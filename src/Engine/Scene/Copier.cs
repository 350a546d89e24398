/*
 * Clones a tree in two passes that share one dictionary from originals to copies. CreateCopies
 * makes an empty counterpart for each object and component, then FillCopies transfers the members
 * listed by CopiedMember and joins the parts. FindCounterpart decides whether a value is replaced,
 * rebuilt or shared, and recurses through handlers, lists and closures. The static Copy attaches
 * the root only after both passes, so wake steps meet a finished tree.
 */
using System.Collections;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Copies a tree of objects. References to parts of the tree become references to their copies; everything
/// else is shared.</summary>
internal sealed class Copier
{
    private const BindingFlags AllInstanceMembers =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>
    /// Compared by reference, so equal but distinct originals get separate copies. Lists and
    /// closures are added during the second pass.
    /// </summary>
    private readonly Dictionary<object, object> _copies = new(ReferenceEqualityComparer.Instance);

    /// <summary>Copies the tree to the parent, or to the original's scene if that is null.</summary>
    public static SceneObject Copy(SceneObject original, SceneObject? parent, bool keepWorldTransform)
    {
        var copy = new Copier().Copy(original);
        copy.Name = original.Name + "(Clone)";
        // Without a parent, keepWorldTransform has no effect.
        if (parent is null)
        {
            (original.Scene ?? Stage.Running.Scenes.Active).Add(copy);
            return copy;
        }

        if (!keepWorldTransform)
        {
            parent.Add(copy);
            return copy;
        }

        var transform = original.Rect.ToWorld;
        // Inactive, so that it has its position before its wake step runs.
        copy.Active = false;
        parent.Add(copy);
        copy.Rect.SetWorldTransform(transform);
        copy.Active = original.Active;
        return copy;
    }

    private SceneObject Copy(SceneObject original)
    {
        CreateCopies(original);
        // Members may refer to any part of the tree, so all parts have to exist first.
        FillCopies(original);
        return (SceneObject)_copies[original];
    }

    private void CreateCopies(SceneObject original)
    {
        _copies[original] = new SceneObject(original.Name, original.Active)
        {
            Tag = original.Tag, Layer = original.Layer, IsCachedLayer = original.IsCachedLayer,
        };
        foreach (var component in original.ComponentList)
            _copies[component] = CreateInstance(component.GetType());
        foreach (var child in original.ChildList)
            CreateCopies(child);
    }

    /// <summary>
    /// Members are set before Add, so setters run while the new component has no object: a copied
    /// property whose setter reads Object would throw. In return, the component's wake step sees
    /// the copied values.
    /// </summary>
    private void FillCopies(SceneObject original)
    {
        var copy = (SceneObject)_copies[original];
        foreach (var component in original.ComponentList)
        {
            var copiedComponent = (Component)_copies[component];
            foreach (var member in CopiedMember.FindAll(component.GetType()))
                CopyMember(member, component, copiedComponent);
            copy.Add(copiedComponent);
        }

        foreach (var child in original.ChildList)
        {
            FillCopies(child);
            copy.Add((SceneObject)_copies[child]);
        }
    }

    private void CopyMember(CopiedMember member, Component from, Component to)
    {
        // Events are tested first, so even a settable one keeps its own instance in the copy and
        // only receives the bindings.
        var value = member.Read(from);
        if (value is ISceneEvent bindings)
        {
            (member.Read(to) as ISceneEvent)?.CopyBindings(bindings, h => (Delegate)FindCounterpart(h)!);
        }
        else if (member.Write is { } write)
        {
            write(to, FindCounterpart(value));
        }
        else if (value is IList { IsFixedSize: false } items && member.Read(to) is IList { IsReadOnly: false } list)
        {
            foreach (var item in items)
                list.Add(FindCounterpart(item));
        }
    }

    /// <summary>Returns the value that the copy gets. Lists of a component are copied; a list that a lambda has
    /// captured is shared, unless it holds parts of the tree.</summary>
    private object? FindCounterpart(object? value, bool isCaptured = false)
    {
        if (value is null || value is string || value.GetType().IsPrimitive)
            return value;
        if (_copies.TryGetValue(value, out var copy))
            return copy;
        // Arrays have a fixed size and need their own case. Those with several dimensions, like
        // dictionaries and ordinary objects, reach the last case and are shared.
        return value switch
        {
            Delegate handler => CopyHandler(handler),
            Array { Rank: 1 } items => CopyItems(items, (Array)items.Clone(), isCaptured),
            IList { IsFixedSize: false } items when items.GetType().IsGenericType =>
                CopyItems(items, (IList)CreateInstance(items.GetType()), isCaptured),
            _ => value.GetType().IsDefined(typeof(CompilerGeneratedAttribute)) ? CopyClosure(value) : value,
        };
    }

    /// <summary>
    /// Rebinds each part of a multicast delegate on its own. With one part on a copied button and
    /// one on an object outside the tree, the result calls the copied button, then the same outside
    /// object. Static methods have no target and stay.
    /// </summary>
    private Delegate CopyHandler(Delegate handler)
    {
        var parts = handler.GetInvocationList();
        for (var i = 0; i < parts.Length; i++)
        {
            if (parts[i].Target is { } target && FindCounterpart(target, isCaptured: true) is { } counterpart
                && counterpart != target)
            {
                parts[i] = Delegate.CreateDelegate(parts[i].GetType(), counterpart, parts[i].Method);
            }
        }

        return Delegate.Combine(parts)!;
    }

    private IList CopyItems(IList items, IList copy, bool isCaptured)
    {
        var holdsParts = false;
        for (var i = 0; i < items.Count; i++)
        {
            var original = items[i];
            var item = FindCounterpart(original, isCaptured);
            holdsParts |= item != original;
            if (copy.IsFixedSize)
                copy[i] = item;
            else
                copy.Add(item);
        }

        // A captured list [3, 5] holds no parts, so the original is returned and both lambdas work
        // on the same list. A list [a, x] with only a in the tree becomes a new list of a's copy
        // and x.
        copy = isCaptured && !holdsParts ? items : copy;
        _copies[items] = copy;
        return copy;
    }

    /// <summary>Copies the variables that a lambda has captured, since they may hold parts of the tree.</summary>
    private object CopyClosure(object closure)
    {
        // Skips the constructor, as all fields are set below. The copy is recorded before that, so
        // a captured delegate that leads back to this closure finds it instead of recursing
        // endlessly.
        var copy = RuntimeHelpers.GetUninitializedObject(closure.GetType());
        _copies[closure] = copy;
        foreach (var field in closure.GetType().GetFields(AllInstanceMembers))
            field.SetValue(copy, FindCounterpart(field.GetValue(closure), isCaptured: true));
        return copy;
    }

    /// <summary>
    /// Private constructors are found too. If there is none, the exception ends the copying before
    /// the root has joined a scene or parent.
    /// </summary>
    private static object CreateInstance(Type type) =>
        type.GetConstructor(AllInstanceMembers, []) is { } make
            ? make.Invoke(null)
            : throw new InvalidOperationException($"To be copied, {type.Name} needs a constructor without parameters.");
}
