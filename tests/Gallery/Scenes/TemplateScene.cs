/*
 * Builds the same card from two spellings of one XML template, to compare them by eye. Show
 * empties the place, puts the chosen content into a common frame and hydrates it there; it runs
 * once at the start and again for each choice of segment.
 */
using Orvo.Templating;

namespace Gallery;

/// <summary>An interface from an XML template. Another order and additional elements don't change the result.</summary>
public static class TemplateScene
{
    private const string Orderly = """
        <Card anchor="middle middle" sizeDelta="240 120" scale="1 1.5" rotate="0 40"
              Box.Radius="20" Box.Colour="#FFE0A0FF">
          <Words anchor="stretch stretch" Text.Colour="#000000FF" Text.Align="Center">5 &lt; 6, in C</Words>
        </Card>
        """;
    /// <summary>
    /// Differs from the orderly one in the order of attributes, in surplus values such as the 7
    /// after the size, and in CDATA, where the less-than sign needs no escape.
    /// </summary>
    private const string Odd = """
        <Card Box.Colour="#FFE0A0FF" Box.Radius="20" rotate="0 40 and more" scale="1 1.5 1 1" sizeDelta="240 120 7"
              anchor="middle middle">
          <Words Text.Align="Center" Text.Colour="#000000FF" anchor="stretch stretch"><![CDATA[5 < 6, in C]]></Words>
        </Card>
        """;

    public static SceneObject Build()
    {
        SceneObject place = new("Place") { Anchored.Inside(0, PageFrame.TitleHeight, 0, 100) };
        return new("Template")
        {
            new Canvas(), PageFrame.Background(), PageFrame.TitleBar("Template"), place,
            new StartAction { OnStart = () => Show(0) },
            Segments.Build(["In order", "In another"], 0, Show, Anchored.Bottom(Segments.Height, 28, 20)),
        };

        void Show(int document)
        {
            // Without this, each choice would put another card on top of the last.
            place.DestroyChildren();
            // The components name the prefixes that the content uses, Text and Box, so both have
            // to be changed together. If hydration fails, the error is written to the console and
            // the gallery goes on.
            Template.HydrateFrom(
                $"""
                <card>
                  <components>
                    <Text assembly="Engine" as="Text" /><RoundedImage assembly="Engine" as="Box" />
                  </components>
                  <content>{(document == 0 ? Orderly : Odd)}</content>
                  <assets />
                </card>
                """,
                parent: place).Catch(static error => Console.Error.WriteLine(error));
        }
    }
}
