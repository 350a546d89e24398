namespace Orvo.Core.Persistence;

/// <summary>A value that is encrypted in the device's preferences.</summary>
public class SecureApplicationPersistentValue<T>(string key) : StringRepresentationPersistentValue<T>(key)
{
    private static Preferences Preferences => Stage.Running.Preferences;

    public void Remove() => Preferences.Delete(Key);

    protected override bool ValueExists() => Preferences.Has(Key);

    protected override void Store(string value) => Preferences.Set(Key, SecretCipher.Encrypt(value));

    protected override string? Load() => ValueExists() ? SecretCipher.Decrypt(Preferences.GetText(Key)) : null;
}
