namespace Orvo.Remoting.Analytics;

/// <summary>Marks an entry in the catalogue of events with a version of the app.</summary>
public abstract class VersionedAttribute(int major, int minor, int patch, string suffix = "")
    : Attribute, IComparable<VersionedAttribute>
{
    public int Major => major;
    public int Minor => minor;
    public int Patch => patch;
    public string Suffix => suffix;

    public override string ToString() => $"{major}.{minor}.{patch}{suffix}";

    public long ToInt64() => ToSortableNumber(major, minor, patch);

    public int CompareTo(VersionedAttribute? other)
    {
        if (other is null)
            return 1;
        var order = (major, minor, patch).CompareTo((other.Major, other.Minor, other.Patch));
        return order != 0 ? order : string.CompareOrdinal(suffix, other.Suffix);
    }

    /// <summary>Returns a number that grows with the version. The minor version and the patch have four digits
    /// each.</summary>
    protected static long ToSortableNumber(int major, int minor, int patch) =>
        major * 100000000L + minor * 10000L + patch;
}

/// <summary>The old and the new name of an event or parameter, and the version in which it was renamed.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Field, AllowMultiple = true)]
public sealed class RenamedFromAttribute(int major, int minor, int patch, string from, string to)
    : VersionedAttribute(major, minor, patch)
{
    public string From => from;
    public string To => to;
}

/// <summary>The first version that sends the event.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Field)]
public sealed class IntroducedInAttribute(int major, int minor, int patch) : VersionedAttribute(major, minor, patch);

/// <summary>The first and the last version that sent wrong values.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Field, AllowMultiple = true)]
public sealed class InvalidInAttribute(
    int firstMajor, int firstMinor, int firstPatch, int lastMajor, int lastMinor, int lastPatch, string reason)
    // The version of the base class is the last one.
    : VersionedAttribute(lastMajor, lastMinor, lastPatch)
{
    public InvalidInAttribute(int major, int minor, int patch, string reason)
        : this(major, minor, patch, major, minor, patch, reason) { }

    public int FirstMajor => firstMajor;
    public int FirstMinor => firstMinor;
    public int FirstPatch => firstPatch;
    public string Reason => reason;

    public long FirstBrokenToInt64() => ToSortableNumber(firstMajor, firstMinor, firstPatch);

    public string FirstBrokenToString() => $"{firstMajor}.{firstMinor}.{firstPatch}";

    public string LastBrokenToStrign() => base.ToString();

    public override string ToString() =>
        FirstBrokenToInt64() == ToInt64() ? FirstBrokenToString()
        // Without a first version, all versions up to the last one are meant.
        : FirstBrokenToInt64() < 1 ? "<" + base.ToString()
        : $"{FirstBrokenToString()}-{base.ToString()}";
}

/// <summary>The position of an event in the catalogue, which is sorted by these keys.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class LifecycleAttribute(object sortKey) : Attribute
{
    public object SortKey => sortKey;
}
