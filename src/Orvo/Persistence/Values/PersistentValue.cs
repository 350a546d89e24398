using System.Globalization;
using Orvo.Core.Container;

namespace Orvo.Core.Persistence;

/// <summary>A stored value that is loaded on first use, and written at every change.</summary>
public abstract class PersistentValue<T> : IObservablePersistentValue<T>
{
    // Null until the value is loaded or set.
    private Holder<T>? _holder;

    protected PersistentValue(string key) => Key = key;

    protected PersistentValue(string key, T defaultValue) : this(key)
    {
        if (!ValueExists())
            Value = defaultValue;
    }

    public string Key { get; }

    public bool Exists => ValueExists();

    public Action<T>? OnValueChanged { get; set; }

    public T Value
    {
        get => (_holder ??= new(Load())).value;
        set
        {
            if (_holder is not null && EqualityComparer<T>.Default.Equals(_holder.value, value))
                return;
            _holder = new(value);
            Save(value);
            OnValueChanged.InvokeAll(value);
        }
    }

    T IObservable<T>.Value => Value;

    protected abstract void StoreInt(int value);
    protected abstract int LoadInt();
    protected abstract void StoreFloat(float value);
    protected abstract float LoadFloat();
    protected abstract void StoreBool(bool value);
    protected abstract bool LoadBool();
    protected abstract void StoreString(string? value);
    protected abstract string? LoadString();
    protected abstract void StoreDate(DateTime value);
    protected abstract DateTime LoadDate();
    protected abstract bool ValueExists();

    private static InvalidOperationException Unsupported => new("Unsupported type " + typeof(T));

    private T Load()
    {
        object? value =
            typeof(T) == typeof(bool) ? LoadBool()
            : typeof(T) == typeof(int) ? LoadInt()
            : typeof(T) == typeof(float) ? LoadFloat()
            : typeof(T) == typeof(DateTime) ? LoadDate()
            : typeof(T) == typeof(string) ? LoadString()
            : throw Unsupported;
        return (T)value!;
    }

    private void Save(T value)
    {
        switch (value)
        {
            case bool flag:
                StoreBool(flag);
                break;
            case int number:
                StoreInt(number);
                break;
            case float number:
                StoreFloat(number);
                break;
            case DateTime date:
                StoreDate(date);
                break;
            default:
                if (typeof(T) != typeof(string))
                    throw Unsupported;
                StoreString((string?)(object?)value);
                break;
        }
    }

    private protected static string ToStoredDate(DateTime date) =>
        date.ToUniversalTime().ToString("O", CultureInfo.InvariantCulture);
}
