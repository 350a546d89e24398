using System.Reflection;

namespace Orvo.Persistence;

/// <summary>Loads and saves the learner's model member by member, each at the first store that takes it.</summary>
public sealed partial class ModelPersistence(
    IEnumerable<Assembly> modelAssemblies, params IEnumerable<IPersistenceModel> models)
{
    private readonly HashSet<Assembly> _modelAssemblies = [.. modelAssemblies];
    private readonly IPersistenceModel[] _models = [.. models];
    private readonly HashSet<Type> _whiteListTypes = [];

    /// <summary>What the model got for each key under which something is stored. It is not written back: the store may
    /// hold more than this version can read, and keeps it until the member differs from what was loaded.</summary>
    private readonly Dictionary<string, object?> _loaded = [];

    /// <summary>Members of this type are looked through as well.</summary>
    public ModelPersistence CrawlType<T>()
    {
        _whiteListTypes.Add(typeof(T));
        return this;
    }

    public Promise<object?> DeserializeWithKey(PersistencePolicy policy, string key, Type fieldType)
    {
        foreach (var model in _models)
        {
            if (model.ShouldHandle(policy, key, fieldType))
                return model.Deserialize(key, fieldType);
        }

        return Promise<object?>.Rejected(new KeyNotFoundException(
            $"None of the registered persistence models can retrieve from {policy} ({key})"));
    }

    public void SerializeWithKey(PersistencePolicy policy, string key, Type fieldType, object? value) =>
        Write(policy, key, fieldType, store => store.Serialize(key, value));

    public void SerializeWithKeys(
        PersistencePolicy policy, string rootKey, Type valueType, IEnumerable<KeyValuePair<object, object?>> newValues)
    {
        foreach (var (subKey, value) in newValues)
        {
            SerializeWithKey(
                policy, $"{rootKey}/{subKey}", valueType,
                ReferenceEquals(value, KeyValueChange.Deleted) ? null : value);
        }
    }

    private void Write(PersistencePolicy policy, string key, Type fieldType, Action<IPersistenceModel> write)
    {
        try
        {
            if (Array.Find(_models, m => m.ShouldHandle(policy, key, fieldType)) is { } store)
                write(store);
        }
        catch (Exception error)
        {
            Log.Error($"Could not serialize '{fieldType.Name} {key}' due to {error}");
        }
    }

    private bool ShouldCrawlType(Type memberType) =>
        !memberType.IsPrimitive && !memberType.IsEnum && memberType != typeof(string)
        && (_modelAssemblies.Contains(memberType.Assembly) || _whiteListTypes.Contains(memberType));
}
