namespace Orvo.Persistence;

public sealed partial class ModelPersistence
{
    /// <summary>Returns a function that is called with each new value of a model, and writes the members that have
    /// changed.</summary>
    public Action<T> CreateSerializer<T>() =>
        CreateSerializer(typeof(T)) is { } serializer ? model => serializer(model!) : static _ => { };

    /// <summary>Returns a function that writes the changed members of a model whose type is known only at run time.
    /// Returns null if none of its members are stored.</summary>
    public Action<object>? CreateSerializer(Type prototype)
    {
        Action<object>? serializer = null;
        foreach (var member in SerializableMember.GetSerializableMembers(prototype))
            serializer = AppendMemberSerializer(serializer, member);
        return serializer;
    }

    private Action<object>? AppendMemberSerializer(Action<object>? serializer, SerializableMember member)
    {
        foreach (var entry in member.PersistenceAttributes)
            serializer += CreateMemberSerializer(member, entry);
        if (member.PersistenceAttributes.Count == 0 && ShouldCrawlType(member.Type)
            && CreateSerializer(member.Type) is { } inner)
        {
            serializer += model => inner(member.Getter(model)!);
        }

        return serializer;
    }

    private Action<object> CreateMemberSerializer(SerializableMember member, PersistAttribute entry)
    {
        var policy = entry.Policy;
        var key = entry.AttributeKey;
        object? GetLoadedValue() => _loadedValues.GetValueOrDefault(key);
        if (entry.SplitSubKeys && member.Type.IsAssignableTo(typeof(IKeyValueChanges)))
        {
            KeyValueUpdateChecker entries = new(
                (_, valueType, changes) => SerializeWithKeys(policy, key, valueType, changes), GetLoadedValue);
            return model => entries.CheckUpdate((IKeyValueChanges)member.Getter(model)!);
        }

        UpdateChecker checker = new(
            (before, value) => WriteToStore(
                policy, key, member.Type, store => store.SerializeChange(key, before, value)),
            GetLoadedValue);
        return model => checker.CheckUpdate(member.Getter(model));
    }
}
