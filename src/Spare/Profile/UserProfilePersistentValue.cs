using Orvo.Core.Persistence;

namespace Orvo.Core.User;

using Orvo.Core;

/// <summary>A stored value that knows its key in any profile.</summary>
public sealed class UserProfilePersistentValue<T>(string key, T defaultValue) : IObservablePersistentValue<T>
{
    private readonly UserProperty<T> _rep = new();
    private IUserProfile? _userProfile;

    public string Key => key;

    public bool Exists => true;

    public Action<T>? OnValueChanged { get; set; }

    public IValidator<T>? Validator
    {
        get => _rep.Validator;
        set => _rep.Validator = value;
    }

    public string StoragePath => $"{Delegate.AppStoragePath}/{key}";

    public T Value
    {
        get => _rep.Get();
        set
        {
            if (!EqualityComparer<T>.Default.Equals(value, _rep.Get()))
                _rep.Set(value);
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
                _rep.PropertyDelegate?.RemovePropertyMapping(_userProfile, _rep);
                _rep.OnValueChanged -= NotifyChanged;
            }

            _userProfile = value;
            if (value is null)
                return;
            var encoded = _rep.Encode(defaultValue);
            ((IAssignable)_rep).Assign(encoded);
            _rep.PropertyDelegate = Delegate;
            Delegate.AddPropertyMapping(value, StoragePath, _rep, encoded);
            _rep.OnValueChanged += NotifyChanged;
        }
    }

    private IUserProfilePropertyDelegate Delegate
    {
        get
        {
            Contract.Precondition(_userProfile?.PropertyDelegate is not null, "The value is in no profile.");
            return _userProfile.PropertyDelegate;
        }
    }

    public void Add(T value) => _rep.Add(value);

    private void NotifyChanged(T value) => OnValueChanged?.Invoke(value);
}
