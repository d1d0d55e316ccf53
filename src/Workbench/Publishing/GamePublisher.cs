/*
 * Builds a self-contained copy of the game for each requested system and packs it into an archive
 * that players can unpack. Run checks the system names, draws the picture cache and the icons once
 * into a temporary folder, then builds and packs one system after the other. The systems share
 * that folder, and each build replaces the previous one in its "game" subfolder, so a system must
 * be packed before the next is built. The file lists are lazy: files are found, and templates
 * filled in, only while the archive is being written. The first failed build ends the run, but
 * archives finished before it stay in the target folder.
 */
using System.Diagnostics;
using System.Formats.Tar;
using System.IO.Compression;
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Creates the archives that players download, one for each operating system.</summary>
internal static class GamePublisher
{
    /// <summary>
    /// ProgramName has to match what the build produces, because the executable, the .deps.json
    /// file and the .desktop template are all looked up by it. LibraryFolder is the folder inside
    /// the Windows and Linux archives; the "game" folder that the build writes to is a separate
    /// literal.
    /// </summary>
    private const string ProgramName = "RibbonRoom",
        LibraryFolder = "game";
    /// <summary>
    /// In octal, these are 644 for plain files and 755 for files that may be started.
    /// </summary>
    private const UnixFileMode ReadableMode =
            UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.GroupRead | UnixFileMode.OtherRead,
        ExecutableMode = ReadableMode | UnixFileMode.UserExecute | UnixFileMode.GroupExecute | UnixFileMode.OtherExecute;

    /// <summary>
    /// Each name goes to dotnet unchanged as the runtime to build for, and its beginning ("win",
    /// "osx" or "linux") selects the layout and the archive type. The help text of the command
    /// repeats the list.
    /// </summary>
    private static readonly string[] SupportedOperatingSystems = ["win-x64", "osx-arm64", "osx-x64", "linux-x64", "linux-arm64"];

    /// <summary>
    /// Returns 0 when all archives are written, 1 when a build fails or a license is missing, and 2
    /// for an unknown system.
    /// </summary>
    [Command(
        "publish [SYSTEM ...] [-o DIR]",
        "Builds an archive of the game for each system.",
        "SYSTEM  Only this system: win-x64, osx-arm64, osx-x64, linux-x64 or linux-arm64",
        "-o DIR  The folder to write to; otherwise artifacts/archives"
    )]
    public static int Run(CommandArguments arguments)
    {
        var systems = arguments.PositionalArguments.Length > 0 ? arguments.PositionalArguments : SupportedOperatingSystems;
        // Checked before any folder is created, so a typing error leaves nothing behind. Only the
        // first unknown name is reported.
        var unknownSystem = systems.Except(SupportedOperatingSystems).FirstOrDefault();
        if (unknownSystem != null)
        {
            Console.Error.WriteLine($"Unknown system '{unknownSystem}'. Possible are {string.Join(", ", SupportedOperatingSystems)}");
            return 2;
        }
        // An existing folder is accepted and missing parents are created. FullName turns a
        // relative -o into an absolute path.
        var target = Directory
            .CreateDirectory(arguments.FindOptionValue("-o") ?? Path.Combine(Assets.RootFolder, "artifacts", "archives"))
            .FullName;
        var buildFolder = Directory.CreateTempSubdirectory("ribbonroom").FullName;
        try
        {
            // Has to run before the first build, which receives the paths of drawn.bin and
            // icon.ico. The results do not depend on the system, so once is enough.
            WriteDrawingCacheAndIcons(buildFolder);
            foreach (var system in systems)
            {
                if (!TryBuildGame(system, buildFolder))
                    return 1;
                CreateBuildArchive(system, buildFolder, target);
            }
            return 0;
        }
        finally
        {
            // Also runs after an early return or an exception, so the temporary folder does not
            // pile up.
            Directory.Delete(buildFolder, recursive: true);
        }
    }

    private static void WriteDrawingCacheAndIcons(string buildFolder)
    {
        DrawingCacheBuilder.BuildCache(Path.Combine(buildFolder, "drawn.bin"));
        IconFileWriter.WriteIcon(GameBoot.WindowIconName, Path.Combine(buildFolder, "icon.ico"));
        IconFileWriter.WriteIcon(GameBoot.WindowIconName, Path.Combine(buildFolder, "icon.icns"));
    }

    private static void CreateBuildArchive(string system, string buildFolder, string target)
    {
        var files = system.StartsWith("osx") ? GetFilesForMacApp(buildFolder) : GetFilesForWindowsOrLinux(buildFolder, system);
        var extension = system.StartsWith("win") ? ".zip" : ".tar.gz";
        // For linux-x64 and a version 1.2, the name is RibbonRoom-1.2-linux-x64.tar.gz.
        var archive = Path.Combine(target, $"{ProgramName}-{App.Version}-{system}{extension}");
        WriteArchive(files, archive);
        // Shifting by 20 bits divides by 1,048,576 and rounds down, so an archive below that size
        // shows as 0 MB.
        Console.WriteLine($"{archive}  {new FileInfo(archive).Length >> 20} MB");
    }

    private static bool TryBuildGame(string system, string buildFolder)
    {
        var output = Path.Combine(buildFolder, "game");
        // Everything in this folder ends up in the archive, so files left from the previous system
        // would be packed too.
        if (Directory.Exists(output))
            Directory.Delete(output, recursive: true);
        // The license check reads files that the build writes, so it runs only after a successful
        // build.
        return TryPublishProject(system, buildFolder, output) && AreAllLicensesIncluded(output);
    }

    private static bool TryPublishProject(string system, string buildFolder, string output)
    {
        // The arguments are passed as a list, so paths with spaces need no quotes. The split text
        // ends in "-o", which takes the next element, the output folder, as its value.
        using var publishing = Process.Start(
            "dotnet",
            [
                "publish",
                Path.Combine(Assets.RootFolder, "src", "Desktop"),
                .. $"-c Release --self-contained -v q --nologo -r {system} -o".Split(' '),
                output,
                "-p:Drawings=" + Path.Combine(buildFolder, "drawn.bin"),
                "-p:GameIcon=" + Path.Combine(buildFolder, "icon.ico"),
                // On macOS, the libraries stay beside the program. The app bundle hides them, and a program that finds them in another
                // folder would have to be signed again.
                "-p:LibraryFolder=" + (system.StartsWith("osx") ? "" : LibraryFolder),
            ]
        );
        publishing.WaitForExit();
        return publishing.ExitCode == 0;
    }

    private static bool AreAllLicensesIncluded(string gameFolder)
    {
        // Reports all missing licenses before failing, so that one run is enough to learn of them.
        var unlicensedPackages = FindPackagesWithoutLicense(gameFolder);
        foreach (var package in unlicensedPackages)
            Console.Error.WriteLine(
                $"The license of the package {package} is missing. If the package contains no license file, add its license to src/Desktop/Licenses.txt"
            );
        return unlicensedPackages.Count == 0;
    }

    /// <summary>Returns the packages of a built game whose license text is missing, although every copy must include it.</summary>
    internal static List<string> FindPackagesWithoutLicense(string gameFolder)
    {
        var licenses = Path.Combine(gameFolder, "licenses");
        // Each word of the text counts as a package name, and a package is matched by its exact,
        // case-sensitive name.
        var manuallyLicensedPackages = File.ReadAllText(Path.Combine(licenses, "Licenses.txt")).Split([' ', ',', '\n']);
        var dependencies = JObject.Parse(File.ReadAllText(Path.Combine(gameFolder, $"{ProgramName}.deps.json")));
        // The keys have the form name/version. "runtimepack.Some.Package/1.2.3" becomes
        // "Some.Package", which is also the name of the folder expected under licenses. Entries of
        // type "project" are skipped because they are not packages.
        var packages = dependencies["libraries"]!
            .Children<JProperty>()
            .Where(library => (string?)library.Value["type"] != "project")
            .Select(library => library.Name.Split('/')[0].Replace("runtimepack.", ""));
        return [.. packages.Except(manuallyLicensedPackages).Where(package => !HasLicense(Path.Combine(licenses, package)))];

        // The folder is tested first because listing a missing one throws. The prefix "licen"
        // accepts both spellings, such as LICENSE.txt and licence.md.
        static bool HasLicense(string folder) =>
            Directory.Exists(folder)
            && Directory.EnumerateFiles(folder).Any(file => Path.GetFileName(file).StartsWith("licen", StringComparison.OrdinalIgnoreCase));
    }

    private static IEnumerable<(string Name, string Path)> GetFilesForWindowsOrLinux(string buildFolder, string system)
    {
        foreach (var (name, path) in GetBuiltFiles(buildFolder))
        {
            // The name is a path relative to the build, so only the program at the top level
            // matches. It stays at the top of the archive, while a file such as content/a.bin
            // moves to game/content/a.bin.
            var isProgram = name is ProgramName or $"{ProgramName}.exe";
            yield return ($"{App.Name}/{(isProgram ? "" : LibraryFolder + "/")}{name}", path);
        }
        if (system.StartsWith("linux"))
            yield return ($"{App.Name}/{ProgramName}.desktop", CreateFileFromTemplate($"{ProgramName}.desktop", buildFolder));
    }

    // Returns the files of the macOS app bundle. Only code is put next to the program, because the signature treats all files there as
    // code.
    private static IEnumerable<(string Name, string Path)> GetFilesForMacApp(string buildFolder)
    {
        var contents = $"{App.Name}.app/Contents";
        yield return ($"{contents}/Info.plist", CreateFileFromTemplate("Info.plist", buildFolder));
        yield return ($"{contents}/Resources/icon.icns", Path.Combine(buildFolder, "icon.icns"));
        foreach (var (name, path) in GetBuiltFiles(buildFolder))
        {
            // Decided by the first folder of the path: art/a.png goes to Resources/art/a.png, and
            // a library at the top level goes to MacOS.
            var isResource = name.Split('/')[0] is "content" or "art" or "licenses";
            yield return ($"{contents}/{(isResource ? "Resources" : "MacOS")}/{name}", path);
        }
    }

    private static IEnumerable<(string Name, string Path)> GetBuiltFiles(string buildFolder)
    {
        var folder = Path.Combine(buildFolder, "game");
        // Archive entries need forward slashes, also when the build runs on Windows. Sorting by
        // name makes the order independent of how the file system lists the files.
        return Directory
            .EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .Select(path => (Path.GetRelativePath(folder, path).Replace('\\', '/'), path))
            .Order();
    }

    private static string CreateFileFromTemplate(string template, string buildFolder)
    {
        // The filled copy lies beside the "game" folder and not in it, so GetBuiltFiles does not
        // pick it up a second time.
        var path = Path.Combine(buildFolder, template);
        File.WriteAllText(
            path,
            File.ReadAllText(Path.Combine(Assets.RootFolder, "src", "Desktop", template)).Replace("$(Version)", App.Version)
        );
        return path;
    }

    private static void WriteArchive(IEnumerable<(string Name, string Path)> files, string archivePath)
    {
        // Replaces an archive of the same name from an earlier run.
        using var stream = File.Create(archivePath);
        if (archivePath.EndsWith(".zip"))
            WriteZip(files, stream);
        else
            WriteTar(files, stream);
    }

    private static void WriteZip(IEnumerable<(string Name, string Path)> files, Stream stream)
    {
        // The table of contents is written when the ZipArchive is disposed, which happens here
        // before the caller closes the stream.
        using var zip = new ZipArchive(stream, ZipArchiveMode.Create);
        foreach (var (name, path) in files)
            zip.CreateEntryFromFile(path, name);
    }

    // Sets the file permissions, because files on Windows have none.
    private static void WriteTar(IEnumerable<(string Name, string Path)> files, Stream stream)
    {
        // Disposing the TarWriter also disposes the GZipStream, which writes the last compressed
        // bytes.
        using var tar = new TarWriter(new GZipStream(stream, CompressionLevel.Optimal));
        foreach (var (name, path) in files)
        {
            using var data = File.OpenRead(path);
            // Compares only the file name, because the program lies at different depths in the
            // Linux folder and the macOS bundle.
            var mayRun = Path.GetFileName(name) == ProgramName || name.EndsWith(".desktop");
            tar.WriteEntry(
                new PaxTarEntry(TarEntryType.RegularFile, name) { DataStream = data, Mode = mayRun ? ExecutableMode : ReadableMode }
            );
        }
    }
}
