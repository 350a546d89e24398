namespace Orvo.Remoting.Analytics;

/// <summary>Sets the event's name, which is used unchanged.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class EventNameAttribute(string name) : Attribute
{
    public string Name => name;
}

/// <summary>Adds the field's value to the event's name. In the format, {0} stands for the value.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class AppendToEventNameAttribute(string formatString) : Attribute
{
    public string FormatString => formatString;
}

/// <summary>Splits a long text into several parameters.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ExplodeAttribute : Attribute;

/// <summary>Sends the value's fields as if they belonged to the event.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class MixinAttribute : Attribute;

/// <summary>Sends the event a second time under this name.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct, AllowMultiple = true)]
public sealed class CarbonCopyAttribute(string copyAs) : Attribute
{
    public string CopyAs => copyAs;
}

/// <summary>Why a type is never sent: others derive from it, or contain it as a <see cref="MixinAttribute"/>
/// field.</summary>
public enum AbstractEventKind
{
    BaseClass = 0,
    MixinClass = 1,
}

/// <summary>Marks a type that is never sent itself. This is documentation only; no code reads it.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct, Inherited = false)]
public sealed class AbstractEventAttribute(AbstractEventKind kind) : Attribute
{
    public AbstractEventKind Kind => kind;
}

/// <summary>Documents an event or field. No code reads this.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Field)]
public sealed class DescriptionAttribute(string documentation) : Attribute
{
    public string Documentation => documentation;
}
