using System.Globalization;
using System.Security.Cryptography;
using Orvo.Core.Persistence;

namespace Orvo.Tests.Persistence;

public sealed class PersistentValueTests : StageTest
{
    private sealed record Secret(string Uid = "", string Password = "");

    private Preferences Preferences => Host.Stage.Preferences;

    [Fact]
    public void StoresAValueWhenItChanges()
    {
        ApplicationPersistentValue<bool> flag = new("flag", true);
        Assert.Equal(1, Preferences.GetInt("flag"));
        List<bool> values = [];
        flag.OnValueChanged += values.Add;
        flag.Value = true;
        flag.Value = false;
        flag.Value = false;
        Assert.Equal([false], values);
        flag.Remove();
        Assert.Equal((false, false), (flag.Exists, flag.Value));
        Assert.Throws<InvalidOperationException>(() => new ApplicationPersistentValue<long>("long").Value);
    }

    [Fact]
    public void AFailingObserverDoesNotAffectOthers()
    {
        ApplicationPersistentValue<int> number = new("number", 1);
        List<int> values = [];
        number.OnValueChanged += static _ => throw new InvalidOperationException();
        number.OnValueChanged += values.Add;
        Assert.Throws<InvalidOperationException>(() => number.Value = 2);
        Assert.Equal([2], values);
    }

    [Fact]
    public void StoresDatesInUtc()
    {
        ApplicationPersistentValue<DateTime> date = new("date");
        Assert.Equal(DateTime.MinValue, date.Value);
        var local = new DateTime(2024, 3, 5, 15, 0, 0, DateTimeKind.Local);
        date.Value = local;
        var again = new ApplicationPersistentValue<DateTime>("date").Value;
        Assert.Equal((local.ToUniversalTime(), DateTimeKind.Utc), (again, again.Kind));
        Preferences.Set("date", "2024-03-05T15:00:00.0000O00Z");
        Assert.Equal(DateTime.MinValue, new ApplicationPersistentValue<DateTime>("date").Value);
    }

    [Fact]
    public void StoresAnIdentityUnderStableNames()
    {
        DateTime now = new(2030, 5, 15, 10, 0, 0, DateTimeKind.Utc);
        UserIdentityConnector.PublicUserIdentity open =
            new() { Email = "noa@example.com", Timestamp = now, Version = 1 };
        var stored = JsonRecord.ToJson(open);
        Assert.Equal(
            $$"""{"email":"noa@example.com","timestamp":{{now.Ticks}},"version":1}""", stored.ToJson());
        Assert.Equal(open, JsonRecord.FromJson<UserIdentityConnector.PublicUserIdentity>(stored));
        UserIdentityConnector.PrivateUserIdentity hidden = new("uid", "secret", now.Ticks, 2);
        var read = JsonRecord.FromJson<UserIdentityConnector.PrivateUserIdentity>(JsonRecord.ToJson(hidden));
        Assert.Equal(
            (hidden, "uid", "secret", now, 2), (read, read?.Uid, read?.Password, read?.Timestamp, read?.Version));
    }

    [Fact]
    public void EncryptsSecretsAndRejectsTamperedOnes()
    {
        SecureCloudPersistentValue<Secret> secret = new("me") { Value = new("uid~1", "hidden") };
        Preferences.Flush();
        var folder = Host.Folders.Data;
        Assert.DoesNotContain("hidden", File.ReadAllText(Path.Combine(folder, "preferences.json")));
        Assert.Equal(secret.Value, new SecureCloudPersistentValue<Secret>("me").Value);
        const string key = "orvo.core.persistence.secure_cloud_persistent_value.me";
        var entry = Preferences.GetText(key);
        Preferences.Set(key, (entry[0] == 'A' ? 'B' : 'A') + entry[1..]);
        Assert.ThrowsAny<CryptographicException>(() => new SecureCloudPersistentValue<Secret>("me").Value);
    }

    [Fact]
    public void StoresNumbersIndependentOfTheCulture()
    {
        var before = CultureInfo.CurrentCulture;
        try
        {
            CultureInfo.CurrentCulture = new("de-DE");
            _ = new SecureApplicationPersistentValue<float>("share") { Value = 1.5f };
            CultureInfo.CurrentCulture = new("en-US");
            Assert.Equal(1.5f, new SecureApplicationPersistentValue<float>("share").Value);
        }
        finally
        {
            CultureInfo.CurrentCulture = before;
        }
    }

    [Theory]
    [InlineData("cut off", false)]
    [InlineData("A school's own, of 32 characters\n", true)]
    public void ReplacesOnlyADamagedKey(string key, bool isKept)
    {
        var file = Path.Combine(Host.Folders.Data, "preferences.key");
        File.WriteAllText(file, key);
        _ = new SecureCloudPersistentValue<Secret>("me") { Value = new("uid", "hidden") };
        Assert.Equal("uid", new SecureCloudPersistentValue<Secret>("me").Value.Uid);
        Assert.Equal(isKept, File.ReadAllText(file) == key);
    }
}
