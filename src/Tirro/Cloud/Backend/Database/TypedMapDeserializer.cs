namespace Tamsil.Firebase;

/// <summary>Creates a map's key from its name in the cloud.</summary>
public delegate K KeyConstructor<out K>(string name);

/// <summary>Creates a map's value from its form in the cloud.</summary>
public delegate V ValueConstructor<out V>(object? variant);

/// <summary>A map in the cloud's form, and the same map with typed keys and values.</summary>
public sealed record TypedAndVariant<K, V>(IAssocable<string, object?> Variant, IAssocable<K, V> Typed);

/// <summary>Converts a map each time that it has changed, but only the entries that differ from the last
/// time.</summary>
public sealed record TypedMapDeserializer<K, V>(KeyConstructor<K> KeyConstructor, ValueConstructor<V> ValueConstructor)
    where K : IEquatable<K>
{
    private FirebaseNodeState _lastInput = FirebaseNodeState.Empty;
    private TypedAndVariant<K, V> _lastOutput = new(FirebaseNodeState.Empty.Data, PersistentTrie<K, V>.Empty());

    /// <summary>Returns the map in both forms. An entry that can't be converted keeps its earlier typed
    /// value.</summary>
    public TypedAndVariant<K, V> Process(FirebaseNodeState state)
    {
        if (ReferenceEquals(state, _lastInput))
            return _lastOutput;
        var typed = _lastOutput.Typed;
        foreach (var (name, value) in state.Data.Changes(_lastInput.Data))
        {
            try
            {
                var key = KeyConstructor(name);
                typed = value?.Value is { } content ? typed.Assoc(key, ValueConstructor(content)) : typed.Dissoc(key);
            }
            catch (Exception error)
            {
                Log.Error(
                    $"[FirebaseSchema] Exception while deserializing {{{typeof(K).Name}:{typeof(V).Name}}}{error}");
            }
        }

        _lastInput = state;
        return _lastOutput = new(state.Data, typed);
    }
}
