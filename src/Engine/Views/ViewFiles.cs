using System.Collections.Concurrent;
using System.Xml;
using System.Xml.Linq;

namespace Engine;

/// <summary>The XML of <c>content/views</c>. A view's name is its file's, whichever folder that lies in.</summary>
internal sealed class ViewFiles
{
    private const string StyleSheet = "styles";

    private readonly Dictionary<string, string> _pathsByName = [];
    private readonly ConcurrentDictionary<string, XElement> _rootsByName = [];
    private readonly Dictionary<string, XAttribute[]> _stylesByName = [];
    private readonly string[] _folders;
    private readonly Dictionary<string, DateTime> _lastWriteTimes = [];

    public ViewFiles()
    {
        foreach (var path in Assets.ListFiles("views", "*.xml"))
            if (!_pathsByName.TryAdd(Path.GetFileNameWithoutExtension(path), path))
                Log.Error($"Two views have the same name as {path}: rename one");
        _folders = [.. _pathsByName.Values.Select(path => Path.GetDirectoryName(path)!).Distinct()];
    }

    public string Folder { get; } = Assets.ContentFolder;

    public IEnumerable<string> Names => _pathsByName.Keys.Where(name => name != StyleSheet);

    public static string GetLocation(XElement element) => $"{element.Document?.Annotation<string>()}:{((IXmlLineInfo)element).LineNumber}";

    public bool Exists(string name) => _pathsByName.ContainsKey(name[(name.LastIndexOf('/') + 1)..]);

    /// <summary>Whether any file that has been read, or a folder with views, is another than at the last call.</summary>
    public bool CheckForChanges()
    {
        var changed = false;
        foreach (var path in _rootsByName.Keys.Select(name => _pathsByName[name[(name.LastIndexOf('/') + 1)..]]).Concat(_folders))
        {
            var now = File.GetLastWriteTimeUtc(Assets.GetPath(path));
            changed |= _lastWriteTimes.TryGetValue(path, out var before) && before != now;
            _lastWriteTimes[path] = now;
        }
        return changed;
    }

    public XElement GetRoot(string name)
    {
        if (_rootsByName.TryGetValue(name, out var root))
            return root;
        var path = _pathsByName.GetValueOrDefault(name[(name.LastIndexOf('/') + 1)..])
            ?? throw new ViewException($"There is no view '{name}'");
        try
        {
            var document = XDocument.Load(Assets.GetPath(path), LoadOptions.SetLineInfo);
            document.AddAnnotation("content/" + path);
            return _rootsByName[name] = document.Root!;
        }
        catch (XmlException failure)
        {
            throw new ViewException($"content/{path}:{failure.LineNumber}: {failure.Message}");
        }
    }

    /// <summary>The attributes of one or more styles; a style may build on others.</summary>
    public XAttribute[] GetStyle(string? names)
    {
        if (names is null)
            return [];
        return _stylesByName.TryGetValue(names, out var known) ? known : _stylesByName[names] = [.. ReadStyle(names)];
    }

    private IEnumerable<XAttribute> ReadStyle(string names)
    {
        foreach (var name in names.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var style = GetRoot(StyleSheet).Elements().FirstOrDefault(style => (string?)style.Attribute("name") == name)
                ?? throw new FormatException($"there is no style '{name}'");
            foreach (var attribute in GetStyle((string?)style.Attribute("style")).Concat(style.Attributes()))
                if (attribute.Name.LocalName is not ("name" or "style"))
                    yield return attribute;
        }
    }
}

/// <summary>A fault in a view, with its file and line.</summary>
public sealed class ViewException(string message) : Exception(message);
