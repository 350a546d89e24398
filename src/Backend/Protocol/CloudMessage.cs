namespace Backend;

/// <summary>A message to devices. Title and text are for the user, the data for the application.</summary>
public sealed record CloudMessage(string? Title, string? Text, IReadOnlyDictionary<string, string> Data)
{
    /// <summary>The topic to which the message was sent; null if it was sent only to this device.</summary>
    public string? Topic { get; init; }

    /// <summary>The unique id; null before it is sent.</summary>
    public string? Id { get; init; }

    internal static CloudMessage FromData(object? data)
    {
        CallData message = new(data);
        return new(message["title"] as string, message["text"] as string, TextMap.Parse(message.GetText("data")))
        {
            Id = message["id"] as string,
        };
    }

    internal object ToData() => CallData.CreateMap(("title", Title), ("text", Text), ("data", TextMap.ToJson(Data)));
}
