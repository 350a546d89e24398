namespace Orvo.Core;

public sealed partial class JsonNode
{
    /// <summary>Objects with more members than this have a hash table.</summary>
    private const int MaxUnindexedMembers = 16;

    private List<KeyValuePair<string, JsonNode>>? _members;
    private Dictionary<string, int>? _indexes;

    /// <summary>A bit mask of the members' names, by which most look-ups of missing members end at once.</summary>
    private uint _nameMask;

    private List<JsonNode>? _items;

    /// <summary>The number of members of an object, or of items in an array.</summary>
    public int Count => _members?.Count ?? _items?.Count ?? 0;

    /// <summary>The members of an object in their order. Empty for other nodes.</summary>
    public IReadOnlyList<KeyValuePair<string, JsonNode>> Members => _members ?? [];

    /// <summary>The items of an array, or the values of an object.</summary>
    public IEnumerable<JsonNode> Items => _items ?? Members.Select(m => m.Value);

    /// <summary>Gets or sets a member. Reading a missing one returns <see cref="Missing"/>; setting it adds it at the
    /// end.</summary>
    public JsonNode this[string key]
    {
        get => IndexOfKey(key) is var index and >= 0 ? _members![index].Value : Missing;
        set
        {
            Require(JsonKind.Object);
            var index = IndexOfKey(key);
            if (index >= 0)
            {
                _members![index] = new(key, value);
                return;
            }

            (_members ??= []).Add(new(key, value));
            _nameMask |= NameBitOf(key);
            _indexes?.Add(key, _members.Count - 1);
            if (_indexes is null && _members.Count > MaxUnindexedMembers)
                _indexes = IndexByKey();
        }
    }

    public JsonNode this[int index]
    {
        get => _items is not null && (uint)index < (uint)_items.Count ? _items[index]
            : _members is not null && (uint)index < (uint)_members.Count ? _members[index].Value
            : Missing;
        set
        {
            Require(JsonKind.Array);
            if (index == Count)
                Add(value);
            else
                // Without items, any other index throws here.
                (_items ?? [])[index] = value;
        }
    }

    public bool Has(string key) => IndexOfKey(key) >= 0;

    public void Add(JsonNode item)
    {
        Require(JsonKind.Array);
        (_items ??= []).Add(item);
    }

    /// <summary>Adds a member, for initialisers.</summary>
    public void Add(string key, JsonNode value) => this[key] = value;

    public void Insert(int index, JsonNode item)
    {
        Require(JsonKind.Array);
        (_items ??= []).Insert(index, item);
    }

    public bool Remove(string key)
    {
        var index = IndexOfKey(key);
        if (index < 0)
            return false;
        // The mask keeps the bit, which other names may share.
        _members!.RemoveAt(index);
        _indexes = _members.Count > MaxUnindexedMembers ? IndexByKey() : null;
        return true;
    }

    public void RemoveAt(int index) => (_items ?? throw new ArgumentOutOfRangeException(nameof(index))).RemoveAt(index);

    /// <summary>Returns a copy that shares no changeable node.</summary>
    public JsonNode DeepCopy() => DeepCopy(MaxDepth);

    private JsonNode DeepCopy(int depth)
    {
        if (depth < 0)
            throw new InvalidOperationException("The node is nested too deeply; perhaps it contains itself.");
        if (Kind is not (JsonKind.Object or JsonKind.Array))
            return this;
        return new(Kind, "")
        {
            _members = _members?.ConvertAll(m => KeyValuePair.Create(m.Key, m.Value.DeepCopy(depth - 1))),
            _indexes = _indexes is null ? null : new(_indexes),
            _nameMask = _nameMask,
            _items = _items?.ConvertAll(i => i.DeepCopy(depth - 1)),
        };
    }

    /// <summary>Returns the bit of a name, which depends on its length and first letter. A shift by more than 31 begins
    /// again at 0.</summary>
    private static uint NameBitOf(string name) => 1u << (name.Length > 0 ? name.Length + 13 * name[0] : 0);

    private int IndexOfKey(string key)
    {
        if ((_nameMask & NameBitOf(key)) == 0)
            return -1;
        if (_indexes is not null)
            return _indexes.GetValueOrDefault(key, -1);
        if (_members is not null)
        {
            for (var i = 0; i < _members.Count; i++)
            {
                if (_members[i].Key == key)
                    return i;
            }
        }

        return -1;
    }

    private Dictionary<string, int> IndexByKey()
    {
        Dictionary<string, int> indexes = new(_members!.Count);
        for (var i = 0; i < _members.Count; i++)
            indexes[_members[i].Key] = i;
        return indexes;
    }

    private void Require(JsonKind kind)
    {
        if (Kind != kind)
            throw new InvalidOperationException($"The node is {Kind}, not {kind}.");
    }
}
