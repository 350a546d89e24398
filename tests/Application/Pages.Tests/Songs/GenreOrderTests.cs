using Tirro.Browser;

namespace Pages.Tests;

public sealed class GenreOrderTests
{
    [Theory]
    [InlineData(null, "Blues Christian & Gospel Jazz Latin Pop Rock")]
    [InlineData("Pop,Latin", "Pop Latin Rock Blues Christian & Gospel Jazz")]
    [InlineData("Christian", "Christian & Gospel Rock Pop Latin Blues Jazz")]
    public void WhatTheLearnerLikesComesFirst(string? named, string order)
    {
        var genres = new[] { "Blues", "Christian & Gospel", "Jazz", "Latin", "Pop", "Rock" }
            .Select(static title => JsonNode.Object(("title", title)));
        Assert.Equal(order, string.Join(
            ' ', GenreCarouselRenderer.OrderByPreference(genres, named).Select(static genre => genre["title"].AsText)));
    }
}
