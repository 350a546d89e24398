using System.Reflection;

namespace Orvo.Persistence;

/// <summary>Loads and saves the learner's model member by member, each with the first store that accepts it.</summary>
public sealed partial class ModelPersistence(
    IEnumerable<Assembly> modelAssemblies, params IEnumerable<IPersistenceModel> stores)
{
    private readonly HashSet<Assembly> _modelAssemblies = [.. modelAssemblies];
    private readonly IPersistenceModel[] _stores = [.. stores];
    private readonly HashSet<Type> _crawledTypes = [];

    /// <summary>The value that was loaded for each key. It isn't written back until the member changes, since the store
    /// may hold data of a newer version of the app that this one can't read.</summary>
    private readonly Dictionary<string, object?> _loadedValues = [];

    /// <summary>Loads and saves the members inside a value of this type one by one. Types from the model's own
    /// assemblies are always treated in this way.</summary>
    public ModelPersistence CrawlType<T>()
    {
        _crawledTypes.Add(typeof(T));
        return this;
    }

    public Promise<object?> DeserializeWithKey(PersistencePolicy policy, string key, Type fieldType)
    {
        foreach (var store in _stores)
        {
            if (store.ShouldHandle(policy, key, fieldType))
                return store.Deserialize(key, fieldType);
        }

        return Promise<object?>.Rejected(new KeyNotFoundException(
            $"None of the registered persistence models can retrieve from {policy} ({key})"));
    }

    public void SerializeWithKey(PersistencePolicy policy, string key, Type fieldType, object? value) =>
        WriteToStore(policy, key, fieldType, store => store.Serialize(key, value));

    /// <summary>Stores the changed entries of a dictionary, each under a key of its own below the root key.</summary>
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

    private void WriteToStore(PersistencePolicy policy, string key, Type fieldType, Action<IPersistenceModel> write)
    {
        try
        {
            if (Array.Find(_stores, m => m.ShouldHandle(policy, key, fieldType)) is { } store)
                write(store);
        }
        catch (Exception error)
        {
            Log.Error($"Could not serialize '{fieldType.Name} {key}' due to {error}");
        }
    }

    private bool ShouldCrawlType(Type memberType) =>
        !memberType.IsPrimitive && !memberType.IsEnum && memberType != typeof(string)
        && (_modelAssemblies.Contains(memberType.Assembly) || _crawledTypes.Contains(memberType));
}
