/*
 * Lists the view files once, on construction, then parses each on first use and keeps its root
 * element. Builds share these cached elements, so callers must not modify them. Style attributes
 * are resolved from the style sheet, which is loaded the same way, and cached too. The caches are
 * never emptied; ViewFactory drops the whole instance when files must be read anew or the content
 * folder changes.
 */
using System.Collections.Concurrent;
using System.Xml;
using System.Xml.Linq;

namespace Engine;

/// <summary>Finds and reads the files of views and styles. The name of a view is its file name without the folder.</summary>
internal sealed class ViewFiles
{
    private const string StyleSheetName = "styles";

    private readonly Dictionary<string, string> _pathsByName = [];
    /// <summary>
    /// Concurrent because PreloadAllFiles may fill it from another thread. The key is the name as
    /// requested, so "menus/shop" and "shop" are separate entries for one file.
    /// </summary>
    private readonly ConcurrentDictionary<string, XElement> _rootElementsByName = [];
    private readonly Dictionary<string, XAttribute[]> _styleAttributesByName = [];
    private readonly string[] _viewFolders;
    private readonly Dictionary<string, DateTime> _lastWriteTimesByPath = [];

    public ViewFiles()
    {
        foreach (var path in Assets.ListFiles("views", "*.xml"))
        {
            // The first file with a name wins; later ones are logged and left out.
            var isUnique = _pathsByName.TryAdd(Path.GetFileNameWithoutExtension(path), path);
            if (!isUnique)
                Log.Error($"Two views have the same name as {path}: rename one");
        }
        _viewFolders = [.. _pathsByName.Values.Select(path => Path.GetDirectoryName(path)!).Distinct()];
    }

    public string ContentFolder { get; } = Assets.ContentFolder;

    public IEnumerable<string> ViewNames => _pathsByName.Keys.Where(name => name != StyleSheetName);

    /// <summary>
    /// Relies on GetRootElement, which attaches the path to the document and loads it with line
    /// numbers.
    /// </summary>
    public static string GetFileAndLine(XElement element) =>
        $"{element.Document?.Annotation<string>()}:{((IXmlLineInfo)element).LineNumber}";

    public bool Exists(string name) => _pathsByName.ContainsKey(GetNameWithoutFolder(name));

    /// <summary>Returns true if a loaded file or a folder with views has changed since the last call.</summary>
    public bool HaveFilesChangedSinceLastCall()
    {
        var hasChanged = false;
        var loadedFiles = _rootElementsByName.Keys.Select(name => _pathsByName[GetNameWithoutFolder(name)]);
        foreach (var path in loadedFiles.Concat(_viewFolders))
        {
            var writeTime = File.GetLastWriteTimeUtc(Assets.GetPath(path));
            // A path seen for the first time only sets the baseline, so the first call returns
            // false. The loop does not stop at a change, because a time left outdated would be
            // reported again by the next call.
            if (_lastWriteTimesByPath.TryGetValue(path, out var lastWriteTime) && lastWriteTime != writeTime)
                hasChanged = true;
            _lastWriteTimesByPath[path] = writeTime;
        }
        return hasChanged;
    }

    public XElement GetRootElement(string name)
    {
        if (_rootElementsByName.TryGetValue(name, out var cachedRoot))
            return cachedRoot;
        var path = _pathsByName.GetValueOrDefault(GetNameWithoutFolder(name)) ?? throw new ViewException($"There is no view '{name}'");
        var pathInErrors = "content/" + path;
        try
        {
            var document = XDocument.Load(Assets.GetPath(path), LoadOptions.SetLineInfo);
            document.AddAnnotation(pathInErrors);
            var root = document.Root!;
            _rootElementsByName[name] = root;
            return root;
        }
        catch (XmlException failure)
        {
            // Points at the broken line of this file, even if another view's element asked for it.
            throw new ViewException($"{pathInErrors}:{failure.LineNumber}: {failure.Message}");
        }
    }

    /// <summary>Returns the attributes that one or more styles set, including those of the styles that they are based on.</summary>
    public XAttribute[] GetAttributesOfStyles(string? styleNames)
    {
        if (styleNames is null)
            return [];
        if (!_styleAttributesByName.TryGetValue(styleNames, out var attributes))
        {
            // Read completely before it is stored, so an unknown style throws and leaves no
            // partial entry.
            attributes = [.. ReadStyleAttributes(styleNames)];
            _styleAttributesByName[styleNames] = attributes;
        }
        return attributes;
    }

    /// <summary>
    /// For "menus/shop" the slash is at 5, so the name starts at 6. Without a slash the index is
    /// -1, and the whole name is kept.
    /// </summary>
    private static string GetNameWithoutFolder(string name) => name[(name.LastIndexOf('/') + 1)..];

    private IEnumerable<XAttribute> ReadStyleAttributes(string names)
    {
        foreach (var name in names.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var style = GetRootElement(StyleSheetName).Elements().FirstOrDefault(style => (string?)style.Attribute("name") == name)
                ?? throw new FormatException($"there is no style '{name}'");
            // The attributes of the base styles come first. An attribute set by both is returned
            // twice, and the style's own value wins when they are applied in order.
            foreach (var attribute in GetAttributesOfStyles((string?)style.Attribute("style")).Concat(style.Attributes()))
                if (attribute.Name.LocalName is not ("name" or "style"))
                    yield return attribute;
        }
    }
}

/// <summary>An error in a view, with its file and line.</summary>
public sealed class ViewException(string message) : Exception(message);
