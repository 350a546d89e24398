using System.Globalization;
using Orvo.Core.Extensions;

namespace Orvo.Core.Persistence;

/// <summary>A value among the preferences of the device.</summary>
public class ApplicationPersistentValue<T> : PersistentValue<T>
{
    public ApplicationPersistentValue(string key) : base(key) { }

    /// <summary>The default is written where nothing is stored yet.</summary>
    public ApplicationPersistentValue(string key, T defaultValue) : base(key, defaultValue) { }

    private static Preferences Preferences => Stage.Running.Preferences;

    /// <summary>Only the stored value goes; this object keeps what it has read.</summary>
    public void Remove() => Preferences.Delete(Key);

    protected override void StoreInt(int value) => Preferences.Set(Key, value);

    protected override int LoadInt() => Preferences.GetInt(Key);

    protected override void StoreFloat(float value) => Preferences.Set(Key, value);

    protected override float LoadFloat() => Preferences.GetFloat(Key);

    protected override void StoreBool(bool value) => Preferences.Set(Key, value ? 1 : 0);

    protected override bool LoadBool() => Preferences.GetInt(Key) != 0;

    /// <summary>No text is no entry, or it would not parse at the next start.</summary>
    protected override void StoreString(string? value)
    {
        if (value is null)
            Preferences.Delete(Key);
        else
            Preferences.Set(Key, value);
    }

    protected override string LoadString() => Preferences.GetText(Key);

    protected override void StoreDate(DateTime value) => Preferences.Set(Key, ToStoredDate(value));

    /// <summary>A damaged date is none: it may keep nobody from starting.</summary>
    protected override DateTime LoadDate() => DateTime.TryParseExact(
        Preferences.GetText(Key), "O", CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out var date)
        ? date
        : DateTime.MinValue;

    protected override bool ValueExists() => Preferences.Has(Key);
}
