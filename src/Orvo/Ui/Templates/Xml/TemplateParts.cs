namespace Orvo.Templating;

/// <summary>Says which object and field of a built template show the value of a parameter, so that other code can find
/// them.</summary>
public sealed class TemplateParameterDesignator : Component
{
    public string ParameterName { get; set; } = "";

    public SceneObject? Target { get; set; }

    public string Field { get; set; } = "";
}

/// <summary>The hash of the template, with its parameters, from which an object was built.</summary>
public sealed class TemplateIdHash : Component
{
    public string IdHash { get; set; } = "";
}

/// <summary>Raises an event with a fixed text, which the template sets.</summary>
public sealed class TemplateEventCallerWithValue : Component
{
    public SceneEvent<string> OnClick { get; } = new();

    public string TemplateableValue { get; set; } = "";

    public void CallEventWithStaticValue() => OnClick.Raise(TemplateableValue);
}

/// <summary>A component that is notified before and after a template sets its members (deserialises), and before and
/// after they are read to be saved as a template (serialises).</summary>
public interface IHydrateCallbackReceiver
{
    void OnBeforeSerialize();

    void OnAfterSerialize();

    void OnBeforeDeserialize();

    void OnAfterDeserialize();
}
