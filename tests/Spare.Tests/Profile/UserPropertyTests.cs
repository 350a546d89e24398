/*
 * Checks how typed user values travel between a property, its profile and the storage. The
 * profile's delegate connects them: values written by a property reach the storage under the
 * "app/" prefix, and changes reported by the storage come back through the delegate. The
 * constructor joins storage, delegate and profile before a test attaches a value.
 */
using Orvo.Core.User;

namespace Spare.Tests;

public sealed class UserPropertyTests
{
    private sealed class AtMost(int limit) : IValidator<int>
    {
        public bool Validate(int value) => value <= limit;
    }

    private readonly LocalUserProfileStorageService _storage = new();
    private readonly UserProfile _profile = new(new UserIdentity { Uid = "u" });
    private readonly UserProfileDelegate _delegate = new("shared", "app");

    public UserPropertyTests()
    {
        _delegate.StorageService = _storage;
        _profile.PropertyDelegate = _delegate;
    }

    [Fact]
    public void StoresAValueInItsProfile()
    {
        List<int> values = [];
        UserProfilePersistentValue<int> value = new("count", 5) { UserProfile = _profile, OnValueChanged = values.Add };
        value.Value = 5;
        // Setting the default again stores nothing and raises no change, so 5 is missing from the
        // list of values below.
        Assert.Null(_storage.GetProfileProperty("app/count").Value);
        value.Value = 7;
        value.Add(2);
        // The storage holds a long here although the property is an int. The types matter, since a
        // boxed int 9 doesn't equal 9L.
        Assert.Equal((9L, 9), (_storage.GetProfileProperty("app/count").Value, value.Value));
        _delegate.OnUserPropertyStorageChanged(_profile, "app/count", 12L);
        Assert.Equal([7, 9, 12], values);
        // Detaching the profile must also end the observation, or the delegate would go on serving
        // a value without a profile.
        value.UserProfile = null;
        Assert.Empty(_delegate.ObservedProperties(_profile));
    }

    [Fact]
    public void ReplacesAnInvalidStoredValue()
    {
        UserProfilePersistentValue<int> value = new("count", 1) { Validator = new AtMost(3), UserProfile = _profile };
        // 8 exceeds the limit of 3, so the default 1 replaces it in the property and is written
        // back to the storage.
        _delegate.OnUserPropertyStorageChanged(_profile, "app/count", 8);
        Assert.Equal((1, 1), (value.Value, _storage.GetProfileProperty("app/count").Value));
    }

    [Fact]
    public void FillsMissingValuesWithDefaults()
    {
        _delegate.AddPropertyMapping(_profile, "a/b", new UserProperty<int>(), 3);
        _delegate.AddPropertyMapping(_profile, "a/c/d", new UserProperty<int>(), 4);
        Dictionary<string, object?> stored = new() { ["a"] = new Dictionary<string, object?> { ["c"] = 9 } };
        Assert.True(_delegate.FillMissingValues(stored, out var values));
        // Nothing is stored for a/b, so it gets its default 3. For a/c/d the stored tree ends
        // early at a/c, and the 9 found there is taken instead of the default 4.
        Assert.Equal((3, 9), (values["a/b"], values["a/c/d"]));
    }

    [Fact]
    public void StoresDates()
    {
        DateTime date = new(2021, 3, 4, 5, 6, 7, DateTimeKind.Local);
        UserProperty<DateTime> property = new(), other = new();
        var encoded = property.Encode(date);
        // The local time is encoded with a zero offset, so reading it must convert back. Comparing
        // dates ignores their kind, so equality here means the same local clock time.
        Assert.EndsWith(" +00:00", (string)encoded!);
        ((IAssignable)other).Assign(encoded);
        Assert.Equal(date, other.Value);
        // Adding has no meaning for dates, unlike for the counts above.
        Assert.Throws<NotSupportedException>(() => property.Add(date));
    }
}
