namespace Tamsil.Extensions.CollectionExtensions;

public static class CollectionExtension
{
    public static KeyValuePair<TKey, TValue> WithKey<TKey, TValue>(this KeyValuePair<TKey, TValue> pair, TKey key) =>
        new(key, pair.Value);

    public static KeyValuePair<TKey, TValue> WithValue<TKey, TValue>(
        this KeyValuePair<TKey, TValue> pair, TValue value) => new(pair.Key, value);
}
