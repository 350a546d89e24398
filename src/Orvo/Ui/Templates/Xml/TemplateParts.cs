namespace Orvo.Templating;

/// <summary>Marks an object that a parameter concerns, for the code that shows the tree.</summary>
public sealed class TemplateParameterDesignator : Component
{
    public string ParameterName { get; set; } = "";

    public SceneObject? Target { get; set; }

    public string Field { get; set; } = "";
}

/// <summary>Tells which text a tree was built from.</summary>
public sealed class TemplateIdHash : Component
{
    public string IdHash { get; set; } = "";
}

/// <summary>Raises an event with a text that the template has set.</summary>
public sealed class TemplateEventCallerWithValue : Component
{
    public SceneEvent<string> OnClick { get; } = new();

    public string TemplateableValue { get; set; } = "";

    public void CallEventWithStaticValue() => OnClick.Raise(TemplateableValue);
}

/// <summary>Hears before and after a template sets its members, and before and after whoever writes it down again reads
/// them.</summary>
public interface IHydrateCallbackReceiver
{
    void OnBeforeSerialize();

    void OnAfterSerialize();

    void OnBeforeDeserialize();

    void OnAfterDeserialize();
}
