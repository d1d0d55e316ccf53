using System.Collections.Concurrent;
using System.Xml;
using System.Xml.Linq;

namespace Engine;

/// <summary>The XML of <c>content/views</c>. A view's name is its file's, whichever folder that lies in.</summary>
internal sealed class ViewFiles
{
    private const string StyleSheet = "styles";

    private readonly Dictionary<string, string> _paths = [];
    private readonly ConcurrentDictionary<string, XElement> _read = [];
    private readonly Dictionary<string, XAttribute[]> _styles = [];
    private readonly string[] _folders;
    private readonly Dictionary<string, DateTime> _seen = [];

    public ViewFiles()
    {
        foreach (var path in Assets.List("views", "*.xml"))
            if (!_paths.TryAdd(Path.GetFileNameWithoutExtension(path), path))
                Log.Error($"Two views are named as {path}");
        _folders = [.. _paths.Values.Select(path => Path.GetDirectoryName(path)!).Distinct()];
    }

    public string Folder { get; } = Assets.ContentFolder;

    public IEnumerable<string> Names => _paths.Keys.Where(name => name != StyleSheet);

    public static string PlaceOf(XElement element) => $"{element.Document?.Annotation<string>()}:{((IXmlLineInfo)element).LineNumber}";

    public bool Has(string name) => _paths.ContainsKey(name[(name.LastIndexOf('/') + 1)..]);

    /// <summary>Whether any file that has been read, or a folder with views, is another than at the last call.</summary>
    public bool HaveChanged()
    {
        var changed = false;
        foreach (var path in _read.Keys.Select(name => _paths[name[(name.LastIndexOf('/') + 1)..]]).Concat(_folders))
        {
            var now = File.GetLastWriteTimeUtc(Assets.PathOf(path));
            changed |= _seen.TryGetValue(path, out var before) && before != now;
            _seen[path] = now;
        }
        return changed;
    }

    public XElement Root(string name)
    {
        if (_read.TryGetValue(name, out var root))
            return root;
        var path = _paths.GetValueOrDefault(name[(name.LastIndexOf('/') + 1)..]) ?? throw new ViewException($"There is no view '{name}'");
        try
        {
            var document = XDocument.Load(Assets.PathOf(path), LoadOptions.SetLineInfo);
            document.AddAnnotation("content/" + path);
            return _read[name] = document.Root!;
        }
        catch (XmlException failure)
        {
            throw new ViewException($"content/{path}:{failure.LineNumber}: {failure.Message}");
        }
    }

    /// <summary>The attributes of one or more styles; a style may build on others.</summary>
    public XAttribute[] Style(string? names)
    {
        if (names is null)
            return [];
        return _styles.TryGetValue(names, out var known) ? known : _styles[names] = [.. FindStyle(names)];
    }

    private IEnumerable<XAttribute> FindStyle(string names)
    {
        foreach (var name in names.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var style = Root(StyleSheet).Elements().FirstOrDefault(style => (string?)style.Attribute("name") == name)
                ?? throw new FormatException($"there is no style '{name}'");
            foreach (var attribute in Style((string?)style.Attribute("style")).Concat(style.Attributes()))
                if (attribute.Name.LocalName is not ("name" or "style"))
                    yield return attribute;
        }
    }
}

/// <summary>A fault in a view, with its file and line.</summary>
public sealed class ViewException(string message) : Exception(message);
