/*
 * Stores profile values in one dictionary, keyed by full path, and answers each call with a
 * promise that is already settled. Attaching or detaching a user only changes CurrentUser: the
 * values aren't divided by user, and they stay after a detach. Nothing here reports a change back
 * to the profile's properties.
 */
using System.Globalization;

namespace Orvo.Core.User;

/// <summary>Keeps a profile in memory only.</summary>
public sealed class LocalUserProfileStorageService : IUserProfileStorageService
{
    private readonly Dictionary<string, object?> _values = [];

    public IUserProfile? CurrentUser { get; set; }

    public Promise AttachUserProfile(IUserProfile user)
    {
        CurrentUser = user;
        return Promise.Resolved();
    }

    public void DetachUserProfile() => CurrentUser = null;

    public Promise UpdateUserProfile(string key, object? value)
    {
        _values[key] = value;
        return Promise.Resolved();
    }

    public Promise UpdateUserProfile(IReadOnlyDictionary<string, object?> keyValuePairs)
    {
        foreach (var (key, value) in keyValuePairs)
            _values[key] = value;
        return Promise.Resolved();
    }

    public Promise IncrementUserProfile(string key, object? value)
    {
        try
        {
            var stored = _values.GetValueOrDefault(key);
            var culture = CultureInfo.InvariantCulture;
            // The type of the added value, not of the stored one, chooses the arithmetic. Convert
            // reads a missing value as 0 or as empty text. Whole numbers are stored as long: an
            // int 3 on a stored int 2 gives the long 5, and true counts as 1.
            object? sum = value switch
            {
                string text => Convert.ToString(stored, culture) + text,
                int or long or bool => Convert.ToInt64(stored, culture) + Convert.ToInt64(value, culture),
                float or double => Convert.ToDouble(stored, culture) + Convert.ToDouble(value, culture),
                _ => null,
            };
            // A null or a value of another type changes nothing, and the promise still resolves.
            if (sum is not null)
                _values[key] = sum;
            return Promise.Resolved();
        }
        catch (Exception error) when (error is FormatException or InvalidCastException or OverflowException)
        {
            Log.Error(error.ToString());
            return Promise.Rejected(error);
        }
    }

    /// <summary>Returns the stored value, or null.</summary>
    public Promise<object?> GetProfileProperty(string key) => Promise<object?>.Resolved(_values.GetValueOrDefault(key));
}
