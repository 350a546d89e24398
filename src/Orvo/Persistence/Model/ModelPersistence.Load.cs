using System.Reflection;

namespace Orvo.Persistence;

public sealed partial class ModelPersistence
{
    // The compiler's name for the method that copies a record.
    private const string CloneMethodName = "<Clone>$";

    /// <summary>Loads all members. Resolves with a function that returns a copy of a model with these members. Rejects
    /// if a store can't be read at all: with defaults instead, the learner's progress would be overwritten.</summary>
    public Promise<Func<T, T>> CreateDeserializer<T>()
    {
        var fields = DeserializeFields(typeof(T));
        return fields is null
            ? Promise<Func<T, T>>.Resolved(static model => model)
            : fields.Then(apply => new Func<T, T>(model => (T)apply(model!)));
    }

    /// <summary>Loads the members of a type. Returns null if none of them is stored.</summary>
    private Promise<Func<object, object>>? DeserializeFields(Type type)
    {
        try
        {
            List<Promise<Action<object>?>> reads =
            [
                .. SerializableMember.GetSerializableMembers(type).SelectMany(DeserializeMember),
            ];
            return reads.Count == 0 ? null : Promise.All(reads).Then(updaters => new Func<object, object>(model =>
            {
                model = CloneReferenceType(model);
                foreach (var update in updaters)
                    update?.Invoke(model);
                return model;
            }));
        }
        catch (Exception error)
        {
            return Promise<Func<object, object>>.Rejected(error);
        }
    }

    private IEnumerable<Promise<Action<object>?>> DeserializeMember(SerializableMember member)
    {
        foreach (var entry in member.PersistenceAttributes)
        {
            yield return DeserializeWithKey(entry.Policy, entry.AttributeKey, entry.ReifyType ?? member.Type)
                .Then(value => CreateSetter(member, entry, value))
                .Catch(error => KeepDefault(member, entry.AttributeKey, error));
        }

        if (member.PersistenceAttributes.Count == 0 && ShouldCrawlType(member.Type)
            && DeserializeFields(member.Type) is { } inner)
        {
            yield return inner.Then(
                apply => new Action<object>(model => member.Setter(model, apply(member.Getter(model)!))))!;
        }
    }

    /// <summary>Remembers a loaded value, and returns the function that sets it in a model.</summary>
    private Action<object>? CreateSetter(SerializableMember member, PersistAttribute entry, object? value)
    {
        if (value is null)
            return null;
        var key = entry.AttributeKey;
        _loadedValues[key] = value;
        // If the entries of a dictionary are stored separately, the store never gets the previous value of the whole.
        if (!entry.SplitSubKeys)
            Array.Find(_stores, m => m.ShouldHandle(entry.Policy, key, member.Type))?.ReleaseStoredValue(key);
        return model => member.Setter(model, value);
    }

    /// <summary>Handles an error while a member is loaded, which then keeps its default. Throws if the whole store is
    /// unreadable.</summary>
    private Action<object>? KeepDefault(SerializableMember member, string key, Exception error)
    {
        if (error is PersistenceUnavailableException)
            throw error;
        if (error is PersistentPropertyHasNoValueException)
            return null;
        Log.Error($"{key} not deserialized due to {error}");
        // The default counts as loaded, so that it doesn't overwrite the stored value. A newer version may have
        // written that, and can still read it.
        return model => _loadedValues[key] = member.Getter(model);
    }

    private static object CloneReferenceType(object model)
    {
        var type = model.GetType();
        if (type.IsValueType)
            return model;
        if (model is ICloneable cloneable)
            return cloneable.Clone();
        var copy = type.GetMethod(CloneMethodName, BindingFlags.Instance | BindingFlags.Public)
            ?? throw new InvalidOperationException($"Model type {type.Name} is not ICloneable or a Record");
        return copy.Invoke(model, null)!;
    }
}
