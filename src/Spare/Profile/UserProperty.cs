using System.Globalization;

namespace Orvo.Core.User;

/// <summary>A property of a profile. Changes are validated, and passed to the storage in its format.</summary>
public sealed class UserProperty<T> : IUserProperty<T>
{
    private const string DateFormat = @"yyyy-MM-dd HH\:mm\:ss zzz";

    private T _value = default!;

    public Action<T>? OnValueChanged { get; set; }

    public IUserProfilePropertyDelegate? PropertyDelegate { get; set; }

    public IValidator<T>? Validator { get; set; }

    public T Value => Get();

    public T Get() => _value;

    /// <summary>Sets and stores the value. An invalid one is stored, but the property keeps its old value.</summary>
    public void Set(T value)
    {
        Assign(value);
        PropertyDelegate?.SetUserProperty(this, Encode(value));
    }

    /// <summary>Adds a number to the value, or appends a text.</summary>
    public void Add(T value)
    {
        AddInternal(value);
        PropertyDelegate?.AddUserProperty(this, value);
    }

    public void Assign(T value)
    {
        if (EqualityComparer<T>.Default.Equals(value, _value) || !IsValid(value))
            return;
        _value = value;
        OnValueChanged?.Invoke(value);
    }

    /// <summary>Called by the storage with a value in its format.</summary>
    void IAssignable.Assign(object? value)
    {
        if (value is T own)
        {
            Assign(own);
        }
        else if (typeof(T) == typeof(DateTime))
        {
            AssignDate(value);
        }
        else if (value is not null && Type.GetTypeCode(typeof(T)) is
                 TypeCode.Double or TypeCode.Single or TypeCode.Int64 or TypeCode.Int32 or TypeCode.Boolean)
        {
            Assign((T)Convert.ChangeType(value, typeof(T), CultureInfo.InvariantCulture));
        }
    }

    public object? Encode(T value) => value is DateTime date
        ? new DateTimeOffset(date.ToUniversalTime()).ToString(DateFormat, CultureInfo.InvariantCulture)
        : value;

    private void AssignDate(object? value)
    {
        try
        {
            var date = DateTimeOffset.ParseExact(value?.ToString() ?? "", DateFormat, CultureInfo.InvariantCulture);
            Assign((T)(object)date.LocalDateTime);
        }
        catch (FormatException error)
        {
            Log.Error($"Parsing date from value: {value} failed with exception: {error}");
        }
    }

    /// <summary>Returns whether the value is valid. If not, writes the current value back to the storage.</summary>
    private bool IsValid(T value)
    {
        if (Validator?.Validate(value) != false)
            return true;
        PropertyDelegate?.SetUserProperty(this, Encode(_value));
        return false;
    }

    private void AddInternal(T value)
    {
        object? sum = (_value, value) switch
        {
            (int a, int b) => a + b,
            (long a, long b) => a + b,
            (float a, float b) => a + b,
            (double a, double b) => a + b,
            _ when typeof(T) == typeof(string) => string.Concat(_value, value),
            _ => null,
        };
        if (sum is null)
        {
            var message = "Can't add values of type " + typeof(T);
            Log.Error(message);
            throw new NotSupportedException(message);
        }

        if (sum.Equals(_value))
            return;
        _value = (T)sum;
        OnValueChanged?.Invoke(_value);
    }
}
