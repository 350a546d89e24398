namespace Orvo.UI;

/// <summary>Applies a value of the theme, such as a colour, to a component of its object.</summary>
public interface IStyler
{
    /// <summary>Applies the value. Returns false if the theme has none with this name.</summary>
    bool DoApplyStyle();
}

/// <summary>The base of stylers, which find a value of the theme by their style key, and apply it to their
/// object.</summary>
public abstract class Styler<TValue> : Component, IStyler
{
    private string _styleKey = "";
    private bool _isAwake;

    public string StyleKey
    {
        get => _styleKey;
        set
        {
            if (_styleKey == value)
                return;
            _styleKey = value;
            Refresh();
        }
    }

    public bool DoApplyStyle()
    {
        TValue value;
        try
        {
            value = Find(_styleKey);
        }
        catch (KeyNotFoundException)
        {
            Log.Error($"Token not found: {_styleKey}, {Object.Path}");
            return false;
        }

        Apply(value);
        return true;
    }

    /// <summary>Returns the value from the theme. Throws a <see cref="KeyNotFoundException"/> if there is
    /// none.</summary>
    protected abstract TValue Find(string key);

    protected abstract void Apply(TValue value);

    protected void Refresh()
    {
        if (_isAwake)
            DoApplyStyle();
    }

    protected override void WakeStep()
    {
        _isAwake = true;
        DoApplyStyle();
    }

    protected override void EnableStep() => DoApplyStyle();
}
