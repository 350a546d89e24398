namespace Orvo.Templating;

/// Marks an object that a parameter concerns, for the code that shows the tree.
public sealed class TemplateParameterDesignator : Component
{
    public string ParameterName { get; set; } = "";

    public SceneObject? Target { get; set; }

    public string Field { get; set; } = "";
}

/// Tells which text a tree was built from.
public sealed class TemplateIdHash : Component
{
    public string IdHash { get; set; } = "";
}

/// Raises an event with a text that the template has set.
public sealed class TemplateEventCallerWithValue : Component
{
    public SceneEvent<string> OnClick { get; } = new();

    public string TemplateableValue { get; set; } = "";

    public void CallEventWithStaticValue() => OnClick.Raise(TemplateableValue);
}

/// Hears before and after a template sets its members, and before and after whoever writes it down again reads them.
public interface IHydrateCallbackReceiver
{
    void OnBeforeSerialize();

    void OnAfterSerialize();

    void OnBeforeDeserialize();

    void OnAfterDeserialize();
}
