using System.Globalization;
using Orvo.Core.Extensions;

namespace Orvo.Core.Persistence;

/// <summary>Stores values of any type as a text that doesn't depend on the device's language.</summary>
public abstract class StringRepresentationPersistentValue<T>(string key) : PersistentValue<T>(key)
{
    protected abstract string? Load();

    protected abstract void Store(string value);

    protected override void StoreInt(int value) => Store(value.ToString(CultureInfo.InvariantCulture));

    protected override int LoadInt() => int.TryParse(Load(), CultureInfo.InvariantCulture, out var number) ? number : 0;

    protected override void StoreFloat(float value) => Store(value.ToString(CultureInfo.InvariantCulture));

    protected override float LoadFloat() =>
        float.TryParse(Load(), CultureInfo.InvariantCulture, out var number) ? number : 0;

    protected override void StoreBool(bool value) => Store(value.ToString());

    protected override bool LoadBool() => bool.TryParse(Load(), out var flag) && flag;

    protected override void StoreString(string? value) => Store(value ?? "");

    protected override string? LoadString() => Load();

    protected override void StoreDate(DateTime value) => Store(ToStoredDate(value));

    protected override DateTime LoadDate() =>
        (Load() ?? throw new FormatException($"There is no date under {Key}.")).ToRoundTripDateTime();
}
