using System.Text;

namespace Backend;

/// <summary>A list that is sent to many devices, and serialised only once.</summary>
internal sealed class SharedList : List<object?>
{
    private readonly Lazy<byte[]> _json;
    private int _length;

    public SharedList(IEnumerable<object?> items)
        : base(items) => _json = new(() => Encoding.UTF8.GetBytes(TreeWriter.ToText(this)));

    /// <summary>The list as JSON. Can be called from any thread.</summary>
    public byte[] Json => _json.Value;

    /// <summary>The approximate length in characters.</summary>
    public int Length => _length > 0 ? _length : _length = Tree.EstimateLength(this);
}
