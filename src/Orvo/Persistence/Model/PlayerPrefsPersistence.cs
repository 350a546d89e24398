/*
 * Writes each member's value to the device preferences under its key, as a native float or int
 * where it is one and otherwise as text from the base class, and reads it back by the member's
 * declared type.
 */
namespace Orvo.Persistence;

/// <summary>Stores members on the device, in its preferences.</summary>
public sealed class PlayerPrefsPersistence : PersistenceModelBase
{
    private static Preferences Store => Stage.Running.Preferences;

    public override PersistencePolicy Policy => PersistencePolicy.Device;

    /// <summary>
    /// An exact match: a combination such as Device | Encrypted (257) is refused.
    /// </summary>
    public override bool ShouldHandle(PersistencePolicy policy, string key, Type fieldType) => policy == Policy;

    public override void Serialize(string key, object? value)
    {
        switch (value)
        {
            // Null removes the key, so a later Deserialize is rejected instead of yielding a
            // value.
            case null:
                Store.Delete(key);
                break;
            case float number:
                Store.Set(key, number);
                break;
            case int number:
                Store.Set(key, number);
                break;
            default:
                Store.Set(key, SerializeToString(value)!);
                break;
        }
    }

    public override Promise<object?> Deserialize(string key, Type fieldType)
    {
        try
        {
            if (!Store.Has(key))
                return Promise<object?>.Rejected(new PersistentPropertyHasNoValueException());
            return Promise<object?>.Resolved(
                fieldType == typeof(float) ? Store.GetFloat(key)
                : fieldType == typeof(int) ? Store.GetInt(key)
                : DeserializeFromString(Store.GetText(key), fieldType));
        }
        catch (Exception error)
        {
            // Text that can't be converted also ends here, so callers see a rejected promise and
            // no exception.
            return Promise<object?>.Rejected(error);
        }
    }
}
