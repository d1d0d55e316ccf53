using System.Text;

namespace Tests.PacksTests;

/// <summary>A real web server that offers packs, although the time in tests is simulated.</summary>
public sealed class ContentPackHost : IDisposable
{
    private readonly string _packsFolder = Directory.CreateTempSubdirectory("packs").FullName;
    private readonly string _publishedPacksFolder = Directory.CreateTempSubdirectory("host").FullName;
    private readonly int _port = FreePort.Find();
    private ContentPackServer? _server;

    public ContentPackHost() => StartServer();

    public string Url => $"http://127.0.0.1:{_port}";

    /// <summary>The folders of all packs, published or not.</summary>
    public string[] PackFolderPaths => Directory.GetDirectories(_packsFolder);

    /// <summary>The requested files since the list was last cleared: "catalog" or a file's hash.</summary>
    public List<string> RequestedFileNames { get; } = [];

    /// <summary>The size without the catalog.</summary>
    public long ByteCountOfPublishedPackFiles => PathsOfPublishedPackFiles.Sum(file => new FileInfo(file).Length);

    public IEnumerable<string> PathsOfPublishedPackFiles =>
        Directory
            .EnumerateFiles(_publishedPacksFolder, "*", SearchOption.AllDirectories)
            .Where(file => !file.EndsWith(".json", StringComparison.Ordinal));

    /// <summary>Changes a response, given the file's name and content. Null breaks the connection.</summary>
    public Func<string, byte[], byte[]?> ResponseTransformer { get; set; } = (_, bytes) => bytes;

    /// <summary>The catalog can still be downloaded.</summary>
    public void DisableFileDownloads() => ResponseTransformer = (name, bytes) => name == "catalog" ? bytes : null;

    /// <summary>All other files can still be downloaded.</summary>
    public void DisableDownloadOfFile(string textOfFile)
    {
        var failingFile = ContentPacks.ComputeHash(Encoding.UTF8.GetBytes(textOfFile));
        ResponseTransformer = (name, bytes) => name == failingFile ? null : bytes;
    }

    public void EnableFileDownloads() => ResponseTransformer = (_, bytes) => bytes;

    public void StartServer() =>
        // A shell adds a slash when it completes the name of a folder.
        _server = new ContentPackServer(_publishedPacksFolder + "/", _port)
        {
            ResponseTransformer = (path, bytes) =>
            {
                var name = Path.GetFileNameWithoutExtension(path);
                lock (RequestedFileNames)
                    RequestedFileNames.Add(name);
                return ResponseTransformer(name, bytes ?? []);
            },
        };

    public void StopServer() => _server?.Dispose();

    /// <summary>All later requests fail as well.</summary>
    public void DisconnectAfterSendingFractionOfBytes(float fraction)
    {
        var left = fraction * ByteCountOfPublishedPackFiles;
        ResponseTransformer = (name, bytes) =>
            name == "catalog" ? bytes
            : (left -= bytes.Length) > 0 ? bytes
            : null;
    }

    public ContentPackHost AddFile(string packLabel, string path, string text)
    {
        var file = Path.Combine(_packsFolder, packLabel, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
        return this;
    }

    public ContentPackHost RemoveFile(string packLabel, string path)
    {
        File.Delete(Path.Combine(_packsFolder, packLabel, path));
        return this;
    }

    public ContentPackHost AddPackFromProject(string packLabel)
    {
        var pack = Path.Combine(ContentPackWriter.ParentFolderOfPacks, packLabel);
        foreach (var file in Directory.EnumerateFiles(pack, "*", SearchOption.AllDirectories))
            AddFile(packLabel, Path.GetRelativePath(pack, file), File.ReadAllText(file));
        return this;
    }

    public ContentPackHost PublishPacks()
    {
        ContentPackWriter.PublishPacks(_publishedPacksFolder, PackFolderPaths);
        return this;
    }

    public void Dispose()
    {
        StopServer();
        Directory.Delete(_packsFolder, recursive: true);
        Directory.Delete(_publishedPacksFolder, recursive: true);
    }
}
