namespace Orvo.Remoting.Analytics;

/// <summary>The event's name, used as it stands.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class EventNameAttribute(string name) : Attribute
{
    public string Name => name;
}

/// <summary>The field's value is added to the event's name.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class AppendToEventNameAttribute(string formatString) : Attribute
{
    public string FormatString => formatString;
}

/// <summary>A long text is spread over several parameters.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ExplodeAttribute : Attribute;

/// <summary>The value's own fields are sent as if they were the event's.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class MixinAttribute : Attribute;

/// <summary>The event is sent a second time under this name.</summary>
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

/// <summary>Never sent by itself.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct, Inherited = false)]
public sealed class AbstractEventAttribute(AbstractEventKind kind) : Attribute
{
    public AbstractEventKind Kind => kind;
}

/// <summary>For the catalogue of events.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Field)]
public sealed class DescriptionAttribute(string documentation) : Attribute
{
    public string Documentation => documentation;
}
