using ContentBuilder;

try
{
    switch (args)
    {
        case ["try", var content, var target, .. var ids]:
            return Trial.Run(new(content), target, ids);
        case ["film", var content, var target, .. var ids]:
            return Trial.Film(content, target, ids);
        case [var source, var content, var target]:
            return Production.Run(source, content, target) ? 0 : 1;
    }
}
catch (Exception error) when (error is FormatException or AggregateException { InnerException: FormatException })
{
    // What is written wrongly, in the form in which a build shows it as its own error.
    var mistake = error is AggregateException ? error.InnerException : error;
    Console.Error.WriteLine($"content : error : {mistake?.Message}");
    return 1;
}

Console.Error.WriteLine("""
    usage: ContentBuilder FOLDER-OF-ITS-SOURCE CONTENT-FOLDER TARGET-FOLDER
           ContentBuilder try CONTENT-FOLDER TARGET-FOLDER [SONG-ID ...]    records songs and tells how they sound
           ContentBuilder film CONTENT-FOLDER TARGET-FOLDER [VIDEO-ID ...]  tells videos line by line; writes these
    """);
return 1;
