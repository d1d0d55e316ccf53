using System.Net;
using System.Net.Sockets;

namespace Tests.PacksTests;

/// <summary>A maker's desk and a real web server beside it. Tests in virtual time reach it as players reach theirs.</summary>
public sealed class PackHost : IDisposable
{
    private readonly string _desk = Directory.CreateTempSubdirectory("packs").FullName;
    private readonly string _published = Directory.CreateTempSubdirectory("host").FullName;
    private readonly int _port = FreePort();
    private PackServer? _server;

    public PackHost() => TurnOn();

    public string Address => $"http://127.0.0.1:{_port}";

    /// <summary>The folders on the desk.</summary>
    public string[] Packs => Directory.GetDirectories(_desk);

    /// <summary>What was asked for since it was last cleared: "catalog" or a file's hash.</summary>
    public List<string> Asked { get; } = [];

    /// <summary>Of all files that it offers.</summary>
    public long Size => Files.Sum(file => new FileInfo(file).Length);

    public IEnumerable<string> Files =>
        Directory
            .EnumerateFiles(_published, "*", SearchOption.AllDirectories)
            .Where(file => !file.EndsWith(".json", StringComparison.Ordinal));

    /// <summary>Given the name of what is asked for and its bytes; null breaks the line.</summary>
    public Func<string, byte[], byte[]?> Spoil { get; set; } = (_, bytes) => bytes;

    public void TurnOn() =>
        // A shell ends a folder's name like this.
        _server = new PackServer(_published + "/", _port)
        {
            TransformResponse = (path, bytes) =>
            {
                var name = Path.GetFileNameWithoutExtension(path);
                lock (Asked)
                    Asked.Add(name);
                return Spoil(name, bytes ?? []);
            },
        };

    public void TurnOff() => _server?.Dispose();

    /// <summary>Breaks the line once this share of the files' bytes has gone out.</summary>
    public void BreakOffAt(float share)
    {
        var left = share * Size;
        Spoil = (name, bytes) =>
            name == "catalog" ? bytes
            : (left -= bytes.Length) > 0 ? bytes
            : null;
    }

    public PackHost Put(string label, string path, string text)
    {
        var file = Path.Combine(_desk, label, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
        return this;
    }

    public PackHost Take(string label, string path)
    {
        File.Delete(Path.Combine(_desk, label, path));
        return this;
    }

    public PackHost PutProjectPack(string label)
    {
        var pack = Path.Combine(ProjectPacks.RootFolder, label);
        foreach (var file in Directory.EnumerateFiles(pack, "*", SearchOption.AllDirectories))
            Put(label, Path.GetRelativePath(pack, file), File.ReadAllText(file));
        return this;
    }

    public PackHost Publish()
    {
        ProjectPacks.Publish(_published, Packs);
        return this;
    }

    public void Dispose()
    {
        TurnOff();
        Directory.Delete(_desk, recursive: true);
        Directory.Delete(_published, recursive: true);
    }

    public static int FreePort()
    {
        using var probe = new TcpListener(IPAddress.Loopback, 0);
        probe.Start();
        return ((IPEndPoint)probe.LocalEndpoint).Port;
    }
}
