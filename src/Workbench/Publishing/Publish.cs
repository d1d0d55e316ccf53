/*
 * Publishes the desktop project once for each chosen system and packs the result as a .zip for
 * Windows or a .tar.gz for the others. Run prepares the drawings and icons in a temporary folder;
 * then, for each system, Build fills the "game" folder there, AsFolder or AsMacApp maps its files
 * to names in the archive, and Pack writes them. Since Build empties that folder first, packing
 * has to be finished before the next system's turn. A failed build or a missing licence stops the
 * run with the archives made so far left in place.
 */
using System.Diagnostics;
using System.Formats.Tar;
using System.IO.Compression;
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Makes what players download: for each system an archive that is unpacked and started.</summary>
internal static class Publish
{
    /// <summary>
    /// Program is the name of the built executable, and the .deps.json and .desktop files share it.
    /// Libraries is the folder in the archive that holds all but the program on Windows and Linux.
    /// </summary>
    private const string Program = "RibbonRoom",
        Libraries = "game";
    /// <summary>
    /// Readable is 644 in octal, Runnable 755.
    /// </summary>
    private const UnixFileMode Readable = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.GroupRead | UnixFileMode.OtherRead,
        Runnable = Readable | UnixFileMode.UserExecute | UnixFileMode.GroupExecute | UnixFileMode.OtherExecute;

    /// <summary>
    /// The names serve as runtime identifiers for dotnet, and the code branches on how they begin.
    /// </summary>
    private static readonly string[] Systems = ["win-x64", "osx-arm64", "osx-x64", "linux-x64", "linux-arm64"];

    /// <summary>
    /// The exit code is 0 for success, 1 for a failed build or a missing licence and 2 for an
    /// unknown name.
    /// </summary>
    [Command("publish [SYSTEM ...] [-o DIR]", "An archive of the game for each system, or only for those named; into artifacts/archives")]
    public static int Run(Arguments arguments)
    {
        var systems = arguments.Plain is { Length: > 0 } chosen ? chosen : Systems;
        // Except leaves the names that are not in the list, so null here means that all are known.
        // Nothing has been written yet at this point.
        if (systems.Except(Systems).FirstOrDefault() is { } unknown)
        {
            Console.Error.WriteLine($"{unknown} is none of {string.Join(", ", Systems)}");
            return 2;
        }
        var target = Directory.CreateDirectory(arguments.Text("-o") ?? Path.Combine(Assets.Root, "artifacts", "archives")).FullName;
        var made = Directory.CreateTempSubdirectory("ribbonroom").FullName;
        try
        {
            // These three files are the same for all systems. The build takes drawn.bin and
            // icon.ico, so they must exist before the first one.
            DrawingCacheBuilder.Write(Path.Combine(made, "drawn.bin"));
            IconFile.Write(GameBoot.Icon, Path.Combine(made, "icon.ico"));
            IconFile.Write(GameBoot.Icon, Path.Combine(made, "icon.icns"));
            foreach (var system in systems)
            {
                if (!Build(system, made))
                    return 1;
                var files = system.StartsWith("osx") ? AsMacApp(made) : AsFolder(made, system);
                var archive = Path.Combine(target, $"{Program}-{App.Version}-{system}{(system.StartsWith("win") ? ".zip" : ".tar.gz")}");
                // Only here are the files listed and read, since both layouts are lazy iterators.
                Pack(files, archive);
                Console.WriteLine($"{archive}  {new FileInfo(archive).Length >> 20} MB");
            }
            return 0;
        }
        finally
        {
            // Reached on each way out of the try block, including the early return after a failed
            // build.
            Directory.Delete(made, recursive: true);
        }
    }

    private static bool Build(string system, string made)
    {
        var output = Path.Combine(made, "game");
        // Without this, files that only the previous system has would slip into the next archive.
        if (Directory.Exists(output))
            Directory.Delete(output, recursive: true);
        using var publishing = Process.Start(
            "dotnet",
            [
                "publish",
                Path.Combine(Assets.Root, "src", "Desktop"),
                .. $"-c Release --self-contained -v q --nologo -r {system} -o".Split(' '),
                output,
                "-p:Drawings=" + Path.Combine(made, "drawn.bin"),
                "-p:GameIcon=" + Path.Combine(made, "icon.ico"),
                // A Mac's app hides them by itself, and its program is signed.
                "-p:LibraryFolder=" + (system.StartsWith("osx") ? "" : Libraries),
            ]
        );
        publishing.WaitForExit();
        // After a failed build the licence files may not exist, so they are not read. The list is
        // then empty, which is why the result below also tests the exit code.
        var unlicensed = publishing.ExitCode == 0 ? FindUnlicensed(output) : [];
        foreach (var package in unlicensed)
            Console.Error.WriteLine($"The licence of {package} is missing: if it brings no text, write it into src/Desktop/Licences.txt");
        return publishing.ExitCode == 0 && unlicensed.Count == 0;
    }

    /// <summary>The packages in a built game without the text that each copy has to bring.</summary>
    internal static List<string> FindUnlicensed(string game)
    {
        var licences = Path.Combine(game, "licences");
        // Lists the packages whose licence was added by hand. Spaces, commas and line ends
        // separate the names, so they can stand within ordinary sentences.
        var byHand = File.ReadAllText(Path.Combine(licences, "Licences.txt")).Split([' ', ',', '\n']);
        var libraries = JObject.Parse(File.ReadAllText(Path.Combine(game, $"{Program}.deps.json")))["libraries"]!.Children<JProperty>();
        // A key such as "runtimepack.Some.Package/1.2.3" is reduced to "Some.Package" before it is
        // compared. Except also drops repeated names, so a package is reported once.
        return
        [
            .. libraries
                .Where(library => (string?)library.Value["type"] != "project")
                .Select(library => library.Name.Split('/')[0].Replace("runtimepack.", ""))
                .Except(byHand)
                .Where(package => !HasLicence(Path.Combine(licences, package))),
        ];

        // Looks only at the files directly in the package's folder; a missing folder counts as no
        // licence.
        static bool HasLicence(string folder) =>
            Directory.Exists(folder)
            && Directory.EnumerateFiles(folder).Any(file => Path.GetFileName(file).StartsWith("licen", StringComparison.OrdinalIgnoreCase));
    }

    private static IEnumerable<(string Name, string Path)> AsFolder(string made, string system)
    {
        // On Windows and Linux, only the program lies at the top, where players find it at once. A
        // library a.dll becomes game/a.dll below the title folder.
        foreach (var (name, path) in Built(made))
            yield return ($"{GameBoot.Title}/{(name is Program or $"{Program}.exe" ? "" : Libraries + "/")}{name}", path);
        if (system.StartsWith("linux"))
            yield return ($"{GameBoot.Title}/{Program}.desktop", Fill($"{Program}.desktop", made));
    }

    // A signature covers what lies beside the program as code, so all else has its own place.
    private static IEnumerable<(string Name, string Path)> AsMacApp(string made)
    {
        var contents = $"{GameBoot.Title}.app/Contents";
        yield return ($"{contents}/Info.plist", Fill("Info.plist", made));
        yield return ($"{contents}/Resources/icon.icns", Path.Combine(made, "icon.icns"));
        // The first part of the path decides: content/a.bin goes to Resources/content/a.bin, while
        // the program and its libraries go to MacOS.
        foreach (var (name, path) in Built(made))
            yield return ($"{contents}/{(name.Split('/')[0] is "content" or "art" or "licences" ? "Resources" : "MacOS")}/{name}", path);
    }

    private static IEnumerable<(string Name, string Path)> Built(string made)
    {
        var folder = Path.Combine(made, "game");
        // The names are relative and use forward slashes on each system, as archives expect. The
        // sorting gives a steady order of entries.
        return Directory
            .EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .Select(path => (Path.GetRelativePath(folder, path).Replace('\\', '/'), path))
            .Order();
    }

    private static string Fill(string template, string made)
    {
        // Written next to the "game" folder, so the filled template is not listed among the built
        // files as well.
        var path = Path.Combine(made, template);
        File.WriteAllText(path, File.ReadAllText(Path.Combine(Assets.Root, "src", "Desktop", template)).Replace("$(Version)", App.Version));
        return path;
    }

    // Names the files' rights itself, because Windows knows none.
    private static void Pack(IEnumerable<(string Name, string Path)> files, string archive)
    {
        using var file = File.Create(archive);
        if (archive.EndsWith(".zip"))
        {
            // The using ends before the file is closed, and only then does the ZipArchive write
            // its directory.
            using var zip = new ZipArchive(file, ZipArchiveMode.Create);
            foreach (var (name, path) in files)
                zip.CreateEntryFromFile(path, name);
            return;
        }
        // The TarWriter owns the GZipStream and closes it when disposed, which completes the
        // compressed data.
        using var tar = new TarWriter(new GZipStream(file, CompressionLevel.Optimal));
        foreach (var (name, path) in files)
        {
            using var data = File.OpenRead(path);
            // The program and the .desktop file need the right to run, or a Linux desktop or macOS
            // could not start them after unpacking.
            var mayRun = Path.GetFileName(name) == Program || name.EndsWith(".desktop");
            tar.WriteEntry(new PaxTarEntry(TarEntryType.RegularFile, name) { DataStream = data, Mode = mayRun ? Runnable : Readable });
        }
    }
}
