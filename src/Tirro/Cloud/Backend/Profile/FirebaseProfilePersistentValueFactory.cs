/*
 * Reads a node of the profile once and wraps it in a value that holds the current state in memory.
 * Later assignments pass through the setter of Value, which skips equal values, hands the old and
 * new stored forms to the ProfileWriter and then calls OnValueChanged. If reading or converting
 * fails, the caller still gets a usable value, but its changes stay in memory.
 */
using System.Globalization;
using Backend;
using Orvo.Core.Persistence;

namespace Ostra.Cloud.Firebase;

using Orvo.Core;

/// <summary>Creates values that are stored in the learner's profile: read once, and written at every change.</summary>
public sealed class FirebaseProfilePersistentValueFactory(DatabaseReference profile)
    : IUserProfilePersistentValueFactory
{
    /// <summary>
    /// Without a default, a missing node leaves Exists false and Value at the type's default, and
    /// nothing is written.
    /// </summary>
    public Task<IObservablePersistentValue<T>> CreateForKey<T>(string profileKey) =>
        CreatePersistentValue<T>(profile.Child(profileKey), static _ => { });

    public Task<IObservablePersistentValue<T>> CreateForKey<T>(string profileKey, T defaultValue) =>
        CreatePersistentValue<T>(profile.Child(profileKey), value => value.Value = defaultValue);

    private static async Task<IObservablePersistentValue<T>> CreatePersistentValue<T>(
        DatabaseReference node, Action<FirebasePersistentValue<T>> fill)
    {
        try
        {
            var snapshot = await node.GetCachedValueAsync();
            FirebasePersistentValue<T> value = new(node, snapshot.Value);
            // The default goes through the setter, so it is also written to the missing node.
            if (!snapshot.Exists)
                fill(value);
            return value;
        }
        catch (Exception error)
        {
            Log.Error(error.ToString());
            // The stored value may be intact, so it isn't overwritten in this run.
            FirebasePersistentValue<T> value = new(node, null) { IsWritten = false };
            fill(value);
            return value;
        }
    }

    /// <summary>A value that is written to its node in the profile whenever it changes.</summary>
    private sealed class FirebasePersistentValue<T> : IObservablePersistentValue<T>
    {
        private const string DateFormat = @"yyyy-MM-dd HH\:mm\:ss zzz";

        private readonly DatabaseReference _node;
        private T _value = default!;

        public FirebasePersistentValue(DatabaseReference node, object? stored)
        {
            _node = node;
            if (stored is null)
                return;
            // Sets the field directly, since the setter would write the value just read back to
            // its node.
            _value = FromDb(stored);
            Exists = true;
        }

        public string Key => _node.Key ?? "";

        public bool Exists { get; private set; }

        public Action<T>? OnValueChanged { get; set; }

        /// <summary>Whether changes are written to the profile.</summary>
        public bool IsWritten { get; init; } = true;

        public T Value
        {
            get => _value;
            set
            {
                // Exists is checked first so that a first assignment is written even if it equals
                // the type's default, such as 0 for an int.
                if (Exists && EqualityComparer<T>.Default.Equals(value, _value))
                    return;
                // Must be taken before the field changes; null tells the writer that nothing was
                // stored.
                var oldValue = Exists ? ToDb(_value) : null;
                Exists = true;
                _value = value;
                if (IsWritten)
                    Stage.GetState<ProfileWriter>().Write(_node, oldValue, ToDb(value));
                OnValueChanged?.Invoke(value);
            }
        }

        T IObservable<T>.Value => _value;

        /// <summary>
        /// Dates are stored in UTC in whole seconds: 14:30:05.7 in a zone at +02:00 becomes
        /// 12:30:05 +00:00, which FromDb reads there as 14:30:05.
        /// </summary>
        private static object? ToDb(T value) => value is DateTime date
            ? new DateTimeOffset(date.ToUniversalTime()).ToString(DateFormat, CultureInfo.InvariantCulture)
            : value;

        private static T FromDb(object stored) => (T)(typeof(T) == typeof(DateTime)
            ? DateTimeOffset.ParseExact((string)stored, DateFormat, CultureInfo.InvariantCulture).LocalDateTime
            : Convert.ChangeType(stored, typeof(T), CultureInfo.InvariantCulture));
    }
}
