namespace Orvo.Templating;

/// <summary>Marks an object that belongs to a parameter, for the code that shows the tree.</summary>
public sealed class TemplateParameterDesignator : Component
{
    public string ParameterName { get; set; } = "";

    public SceneObject? Target { get; set; }

    public string Field { get; set; } = "";
}

/// <summary>The hash of the text from which a tree was built.</summary>
public sealed class TemplateIdHash : Component
{
    public string IdHash { get; set; } = "";
}

/// <summary>Raises an event with a text from the template.</summary>
public sealed class TemplateEventCallerWithValue : Component
{
    public SceneEvent<string> OnClick { get; } = new();

    public string TemplateableValue { get; set; } = "";

    public void CallEventWithStaticValue() => OnClick.Raise(TemplateableValue);
}

/// <summary>Is called before and after a template sets its members, and before and after they are read to be saved as a
/// template.</summary>
public interface IHydrateCallbackReceiver
{
    void OnBeforeSerialize();

    void OnAfterSerialize();

    void OnBeforeDeserialize();

    void OnAfterDeserialize();
}
