/*
 * Wraps a single UserProperty and ties it to whichever profile is current. Setting UserProfile
 * does the main work: it undoes the old mapping, goes back to the default and registers the
 * property below the new delegate's app path. Reads come from memory, while writes go through the
 * property to the delegate.
 */
using Orvo.Core.Persistence;

namespace Orvo.Core.User;

/// <summary>A value that each profile stores under the same key. It belongs to the current
/// <see cref="UserProfile"/>.</summary>
public sealed class UserProfilePersistentValue<T>(string key, T defaultValue) : IObservablePersistentValue<T>
{
    private readonly UserProperty<T> _property = new();
    private IUserProfile? _userProfile;

    public string Key => key;

    public bool Exists => true;

    public Action<T>? OnValueChanged { get; set; }

    public IValidator<T>? Validator
    {
        get => _property.Validator;
        set => _property.Validator = value;
    }

    public string StoragePath => $"{Delegate.AppStoragePath}/{key}";

    public T Value
    {
        get => _property.Get();
        set
        {
            // UserProperty.Set writes to the storage even if the value is the same, so equal
            // values are stopped here.
            if (!EqualityComparer<T>.Default.Equals(value, _property.Get()))
                _property.Set(value);
        }
    }

    T IObservable<T>.Value => Value;

    public IUserProfile? UserProfile
    {
        get => _userProfile;
        set
        {
            if (_userProfile is not null)
            {
                // Has to happen before the field is replaced, because the mapping is found by the
                // old profile.
                _property.PropertyDelegate?.RemovePropertyMapping(_userProfile, _property);
                _property.OnValueChanged -= NotifyChanged;
            }

            _userProfile = value;
            if (value is null)
                return;
            // The default is assigned while NotifyChanged is unsubscribed, so a change of profile
            // doesn't raise OnValueChanged by itself. It is encoded so that the delegate holds it
            // in the storage's format, in which a date is text.
            var encoded = _property.Encode(defaultValue);
            ((IAssignable)_property).Assign(encoded);
            _property.PropertyDelegate = Delegate;
            Delegate.AddPropertyMapping(value, StoragePath, _property, encoded);
            _property.OnValueChanged += NotifyChanged;
        }
    }

    private IUserProfilePropertyDelegate Delegate
    {
        get
        {
            Contract.Precondition(_userProfile?.PropertyDelegate is not null, $"The value '{key}' has no profile.");
            return _userProfile.PropertyDelegate;
        }
    }

    public void Add(T value) => _property.Add(value);

    private void NotifyChanged(T value) => OnValueChanged?.Invoke(value);
}
