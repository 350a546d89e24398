/*
 * Picks the job from the arguments and turns its result into the exit code. Mistakes in the
 * content end as one line on the error stream and code 1.
 */
using ContentBuilder;

try
{
    switch (args)
    {
        case ["try", var content, var target, .. var ids]:
            return Trial.Run(new(content), target, ids);
        case ["film", var content, var target, .. var ids]:
            return Trial.Film(content, target, ids);
        // Comes after the named commands, so three arguments that begin with "try" or "film" never
        // start a production.
        case [var source, var content, var target]:
            return Production.Run(source, content, target) ? 0 : 1;
    }
}
catch (Exception error) when (error is FormatException or AggregateException { InnerException: FormatException })
{
    // A build shows text in this form as an error of its own.
    var mistake = error is AggregateException ? error.InnerException : error;
    // Parallel rendering wraps the FormatException, so the inner message is the one that names the
    // product.
    Console.Error.WriteLine($"content : error : {mistake?.Message}");
    return 1;
}

Console.Error.WriteLine("""
    usage: ContentBuilder FOLDER-OF-ITS-SOURCE CONTENT-FOLDER TARGET-FOLDER
           ContentBuilder try CONTENT-FOLDER TARGET-FOLDER [SONG-ID ...]    records songs and tells how they sound
           ContentBuilder film CONTENT-FOLDER TARGET-FOLDER [VIDEO-ID ...]  shows each line of all videos, or films some
    """);
return 1;
