/*
 * Turns workflow nodes into steps that act outside the workflow, in the user interface or in
 * analytics. Constructors read the node's fields once, and Emit only appends a step, whose lambda
 * runs when the engine executes it. The lambda first works out the texts it needs from the
 * engine's variables and then passes a closure to RequestExternalSideEffect, so the effect carries
 * finished values.
 */
namespace Orvo.Workflow.V1;

/// <summary>Shows a short message that disappears by itself.</summary>
internal sealed class Toast(NodeFields fields) : IMacro
{
    private readonly string _message = fields.Text("message", "");

    public void Emit(string name, ITargetMachine machine) => Macro.Do(machine, "toast", engine =>
    {
        var text = engine.InterpolateString(_message);
        engine.RequestExternalSideEffect(effects => effects.ShowToast(text));
    });
}

/// <summary>Opens a page of the application, or a web page outside of it.</summary>
internal sealed class OpenUrl(NodeFields fields) : IMacro
{
    private readonly string? _url = fields.Text("url");

    public void Emit(string name, ITargetMachine machine) => Macro.Do(machine, "open_url", engine =>
    {
        // The address is used as written, without replacing variables. If it is null or empty, the
        // step requests nothing.
        if (_url is { Length: > 0 } url)
            engine.RequestExternalSideEffect(effects => effects.Route(url));
    });
}

/// <summary>Sends an event to analytics, which may start further workflows.</summary>
internal sealed class SendEvent(NodeFields fields) : IMacro
{
    private readonly string? _eventName = fields.Text("eventName");
    private readonly IReadOnlyDictionary<string, string?>? _parameters = fields.Texts("parameters");

    public void Emit(string name, ITargetMachine machine) => Macro.Do(machine, "send_event", engine =>
    {
        var evt = engine.InterpolateString(_eventName);
        // Built anew whenever the step runs, because the effect's closure keeps it. It stays empty
        // if the node has no parameters.
        Dictionary<string, object?> parameters = [];
        foreach (var (key, value) in _parameters ?? new Dictionary<string, string?>())
            parameters[key] = engine.InterpolateString(value);
        engine.RequestExternalSideEffect(effects => effects.SendAnalyticsEvent(evt, parameters));
    });
}

/// <summary>Sets a property of the learner in analytics.</summary>
internal sealed class SetUserProperty(NodeFields fields) : IMacro
{
    private readonly string _propertyName = fields.Text("propertyName", "");
    private readonly string? _value = fields.Text("value");

    public void Emit(string name, ITargetMachine machine) => Macro.Do(machine, "set_property", engine =>
    {
        var text = engine.InterpolateString(_value);
        // Variables are replaced in the value only, not in the property's name.
        engine.RequestExternalSideEffect(effects => effects.SetAnalyticsUserProperty(_propertyName, text));
    });
}
