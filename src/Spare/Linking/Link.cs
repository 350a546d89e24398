/*
 * Joins two components at run time through reflection, driven entirely by assignments to Target. A
 * new target first ends the link to the old one, then each marked field of the source is paired by
 * name, and the values found in both fields decide how they are joined. Joins that last leave an
 * action in a list, which the next change of target runs and clears. A field that fails is logged
 * and skipped.
 */
using System.Reflection;

namespace Orvo.UI;

/// <summary>Links the fields of one object that have a <see cref="LinkedFieldAttribute"/> to those with the same names
/// on another: values are shared, events of the target are passed to the source, and everything else is copied
/// once.</summary>
public sealed class Link(object source)
{
    private readonly List<(FieldInfo Field, Action End)> _linkedFields = [];
    private object? _target;

    public object? Target
    {
        get => _target;
        set
        {
            if (value == _target)
                return;
            // Must come before Connect, which adds to the same list of end actions.
            if (_target is not null)
                Disconnect(_target);
            if (value is not null)
                Connect(value);
        }
    }

    private void Connect(object target)
    {
        // Set before the fields are linked, so the target counts as connected even if some of them
        // fail.
        _target = target;
        foreach (var field in LinkedFields(source))
            RunAndLogErrors("link", field, target, () => LinkField(field, target));
        (target as LinkedBehaviour)?.OnSourceLinked();
    }

    private void Disconnect(object target)
    {
        foreach (var (field, end) in _linkedFields)
            RunAndLogErrors("unlink", field, target, end);
        _linkedFields.Clear();
        _target = null;
    }

    private void LinkField(FieldInfo field, object target)
    {
        // Fields of the most derived type come first, so they win over base fields of the same
        // name.
        var targetField = LinkedFields(target).FirstOrDefault(f => f.Name == field.Name)
            ?? throw new MissingFieldException("Field not found in target");
        var sourceValue = field.GetValue(source);
        var targetValue = targetField.GetValue(target);
        switch (sourceValue, targetValue)
        {
            case (ILinkedValue value, not null):
                // Ends a connection the value may still have from elsewhere, since it remembers
                // just one target.
                value.Disconnect();
                value.ConnectTo(targetValue);
                _linkedFields.Add((field, value.Disconnect));
                break;
            case (ISceneEvent sourceEvent, ISceneEvent targetEvent):
                _linkedFields.Add((field, sourceEvent.RaiseWith(targetEvent)));
                break;
            // Also reached when the source has a linkable value and the target field is null.
            case (ILinkedValue or ISceneEvent, _) or (_, ILinkedValue or ISceneEvent):
                throw new InvalidOperationException("Only one of the two fields has a value that can be linked.");
            default:
                // Leaves no end action, so the target keeps this value after unlinking.
                targetField.SetValue(target, sourceValue);
                break;
        }
    }

    /// <summary>Links or unlinks a field. An exception is only logged, so that the other fields are still
    /// handled.</summary>
    private void RunAndLogErrors(string verb, FieldInfo field, object target, Action act)
    {
        try
        {
            act();
        }
        catch (Exception error)
        {
            Log.Error($"Could not {verb} property '{field.FieldType.Name} {field.Name}' from '{source.GetType().Name}' "
                + $"to '{target.GetType().Name}'\n{error}");
        }
    }

    private static IEnumerable<FieldInfo> LinkedFields(object owner)
    {
        const BindingFlags declaredFields =
            BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        // Reflection on a derived type omits private fields of its base types, so each level is
        // asked for its own.
        for (var type = owner.GetType(); type is not null; type = type.BaseType)
        {
            foreach (var field in type.GetFields(declaredFields))
            {
                if (field.IsDefined(typeof(LinkedFieldAttribute)))
                    yield return field;
            }
        }
    }
}
