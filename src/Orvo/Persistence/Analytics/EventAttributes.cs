namespace Orvo.Remoting.Analytics;

/// The event's name, used as it stands.
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class EventNameAttribute(string name) : Attribute
{
    public string Name => name;
}

/// The field's value is added to the event's name.
[AttributeUsage(AttributeTargets.Field)]
public sealed class AppendToEventNameAttribute(string formatString) : Attribute
{
    public string FormatString => formatString;
}

/// A long text is spread over several parameters.
[AttributeUsage(AttributeTargets.Field)]
public sealed class ExplodeAttribute : Attribute;

/// The value's own fields are sent as if they were the event's.
[AttributeUsage(AttributeTargets.Field)]
public sealed class MixinAttribute : Attribute;

/// The event is sent a second time under this name.
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct, AllowMultiple = true)]
public sealed class CarbonCopyAttribute(string copyAs) : Attribute
{
    public string CopyAs => copyAs;
}

public enum AbstractEventKind
{
    BaseClass = 0,
    MixinClass = 1,
}

/// Never sent by itself.
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct, Inherited = false)]
public sealed class AbstractEventAttribute(AbstractEventKind kind) : Attribute
{
    public AbstractEventKind Kind => kind;
}

/// For the catalogue of events.
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Field)]
public sealed class DescriptionAttribute(string documentation) : Attribute
{
    public string Documentation => documentation;
}
