using System.Globalization;

namespace Orvo.Core.Persistence;

/// <summary>A value that is stored in the device's preferences.</summary>
public class ApplicationPersistentValue<T> : PersistentValue<T>
{
    public ApplicationPersistentValue(string key) : base(key) { }

    /// <summary>Creates a value with a default, which is written if nothing is stored yet.</summary>
    public ApplicationPersistentValue(string key, T defaultValue) : base(key, defaultValue) { }

    private static Preferences Preferences => Stage.Running.Preferences;

    /// <summary>Deletes the stored value. <see cref="PersistentValue{T}.Value"/> still returns it if it was read
    /// before.</summary>
    public void Remove() => Preferences.Delete(Key);

    protected override void StoreInt(int value) => Preferences.Set(Key, value);

    protected override int LoadInt() => Preferences.GetInt(Key);

    protected override void StoreFloat(float value) => Preferences.Set(Key, value);

    protected override float LoadFloat() => Preferences.GetFloat(Key);

    protected override void StoreBool(bool value) => Preferences.Set(Key, value ? 1 : 0);

    protected override bool LoadBool() => Preferences.GetInt(Key) != 0;

    /// <summary>Stores a text. For null, deletes the entry, since an empty text couldn't be parsed at the next
    /// start.</summary>
    protected override void StoreString(string? value)
    {
        if (value is null)
            Preferences.Delete(Key);
        else
            Preferences.Set(Key, value);
    }

    protected override string LoadString() => Preferences.GetText(Key);

    protected override void StoreDate(DateTime value) => Preferences.Set(Key, ToStoredDate(value));

    /// <summary>Reads a date. A damaged one counts as missing, so that the app still starts.</summary>
    protected override DateTime LoadDate() => DateTime.TryParseExact(
        Preferences.GetText(Key), "O", CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out var date)
        ? date
        : DateTime.MinValue;

    protected override bool ValueExists() => Preferences.Has(Key);
}
