using Notices;

// Notices LIST TEXTS TARGET    LIST has the delivered files, one on a line; TEXTS is the folder of texts kept here
if (args is not [var list, var texts, var target])
{
    Console.Error.WriteLine("Notices LIST TEXTS TARGET");
    return 2;
}

try
{
    var packages = File.ReadLines(list).Select(Package.Of).DistinctBy(static package => package.Folder);
    File.WriteAllText(target, Notice.Write(packages, KeptText.ReadAll(texts)));
    return 0;
}
catch (Exception error) when (error is FormatException or IOException)
{
    // In the form in which a build shows it as its own error.
    Console.Error.WriteLine($"Notices : error TIRRO1 : {error.Message}");
    return 1;
}
