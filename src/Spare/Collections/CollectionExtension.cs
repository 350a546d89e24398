namespace Tamsil.Extensions.CollectionExtensions;

/// <summary>Replaces the key or the value of a pair.</summary>
public static class CollectionExtension
{
    public static KeyValuePair<TKey, TValue> WithKey<TKey, TValue>(this KeyValuePair<TKey, TValue> pair, TKey key) =>
        new(key, pair.Value);

    public static KeyValuePair<TKey, TValue> WithValue<TKey, TValue>(
        this KeyValuePair<TKey, TValue> pair, TValue value) => new(pair.Key, value);
}
