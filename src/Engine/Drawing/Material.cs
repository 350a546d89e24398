/*
 * Keeps vectors and textures in two dictionaries by name. Numbers and colours are stored as
 * vectors, so a number, a colour and a vector of the same name overwrite each other. A setter
 * raises the version only for a real change, which is how a graphic using the material learns that
 * it must be redrawn.
 */
namespace Engine;

/// <summary>Named values for drawing. Graphics that share a material change together; a copy is independent.</summary>
public sealed class Material : SharedStyle
{
    private readonly Dictionary<string, Vector4> _values = [];
    private readonly Dictionary<string, Texture?> _textures = [];

    public string Name { get; set; } = "";

    public bool Has(string name) => _values.ContainsKey(name) || _textures.ContainsKey(name);

    /// <summary>Returns the number, or 0 if there is none with this name.</summary>
    public float GetNumber(string name) => GetVector(name).X;

    public void SetNumber(string name, float value) => SetVector(name, new(value, 0, 0, 0));

    public Vector4 GetVector(string name) => _values.GetValueOrDefault(name);

    public void SetVector(string name, Vector4 value)
    {
        // The first value for a name counts as a change even if it is zero, because Has answers
        // differently from then on.
        if (_values.TryGetValue(name, out var before) && before == value)
            return;
        _values[name] = value;
        IncrementVersion();
    }

    public Colour GetColour(string name)
    {
        var value = GetVector(name);
        return new(value.X, value.Y, value.Z, value.W);
    }

    public void SetColour(string name, Colour value) => SetVector(name, new(value.R, value.G, value.B, value.A));

    public Texture? GetTexture(string name) => _textures.GetValueOrDefault(name);

    public void SetTexture(string name, Texture? texture)
    {
        // Null can be stored too: Has then finds the name, though GetTexture returns null as
        // before.
        if (_textures.TryGetValue(name, out var before) && before == texture)
            return;
        _textures[name] = texture;
        IncrementVersion();
    }

    public Material Copy()
    {
        Material copy = new() { Name = Name };
        // Fills the dictionaries directly, past the setters, so copying raises no version.
        foreach (var (name, value) in _values)
            copy._values[name] = value;
        foreach (var (name, texture) in _textures)
            copy._textures[name] = texture;
        return copy;
    }
}
