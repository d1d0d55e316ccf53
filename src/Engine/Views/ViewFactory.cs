using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Engine;

/// <summary>Creates nodes from the files of <c>content/views</c>. docs/ENGINE.md describes their format.</summary>
public static class ViewFactory
{
    private static readonly Dictionary<string, List<(Module Module, int Token)>> TypeMetadataTokensByName = [];
    private static readonly Dictionary<string, Type> TypesByName = [];
    private static readonly HashSet<Assembly> RegisteredAssemblies = [];
    private static ViewFiles? _viewFiles;

    static ViewFactory() => RegisterClassesForViews(typeof(ViewFactory).Assembly);

    public static IEnumerable<string> ViewNames => ViewFiles.ViewNames;

    /// <summary>
    /// True while views are checked for errors: a missing picture or text then throws an exception. In the game, a placeholder is shown
    /// instead.
    /// </summary>
    internal static bool ThrowsOnMissingContent { get; private set; }

    internal static ViewFiles ViewFiles
    {
        get
        {
            if (_viewFiles?.ContentFolder != Assets.ContentFolder)
                _viewFiles = new ViewFiles();
            return _viewFiles;
        }
    }

    /// <summary>Lets views use the classes of an assembly.</summary>
    public static unsafe void RegisterClassesForViews(Assembly assembly)
    {
        var isNew = RegisteredAssemblies.Add(assembly);
        if (!isNew || !assembly.TryGetRawMetadata(out var metadata, out var length))
            return;
        var reader = new MetadataReader(metadata, length);
        foreach (var handle in reader.TypeDefinitions)
        {
            var type = reader.GetTypeDefinition(handle);
            var canBeCreated = (type.Attributes & TypeAttributes.Abstract) == 0 && type.GetGenericParameters().Count == 0;
            if (canBeCreated)
                RegisterClassForViews(reader.GetString(type.Name), assembly.ManifestModule, MetadataTokens.GetToken(handle));
        }
    }

    private static void RegisterClassForViews(string name, Module module, int metadataToken)
    {
        if (!TypeMetadataTokensByName.TryGetValue(name, out var types))
        {
            types = [];
            TypeMetadataTokensByName[name] = types;
        }
        types.Add((module, metadataToken));
        TypesByName.Remove(name);
    }

    /// <summary>Loads all view files. Any thread may call this method.</summary>
    public static void PreloadAllFiles()
    {
        var files = ViewFiles;
        foreach (var name in files.ViewNames)
            files.GetRootElement(name);
    }

    public static bool Exists(string view) => ViewFiles.Exists(view);

    /// <summary>Creates a view. This method calls OnCreate of all components, but OnStart follows later.</summary>
    public static Node Create(string view, Node? parent = null) => Create(view, parent, prepare: null);

    /// <param name="parent">Null adds the view to the root node.</param>
    /// <param name="prepare">Called before OnCreate of any component.</param>
    public static T Create<T>(string view, Node? parent = null, Action<T>? prepare = null)
        where T : class
    {
        T? main = null;
        Create(view, parent, node =>
        {
            main = node.GetComponentInChildren<T>() ?? throw new ViewException($"The view '{view}' has no {typeof(T).Name}");
            prepare?.Invoke(main);
        });
        return main!;
    }

    /// <summary>Creates a view without running the game's components, so that a picture of the view can be taken.</summary>
    public static Node CreatePreview(string view, Node? parent = null)
    {
        var node = new ViewBuilder().Build(view, parent);
        InitializeComponents(node, component => component.GetType().Assembly == typeof(ViewFactory).Assembly);
        return node;
    }

    /// <summary>Returns the errors of a view, each with its file and line.</summary>
    public static List<string> FindErrors(string view)
    {
        var holder = new Node("Check");
        ThrowsOnMissingContent = true;
        try
        {
            var builder = new ViewBuilder();
            builder.Build(view, holder);
            return [.. builder.FindErrorsForUnsetFields()];
        }
        catch (ViewException failure)
        {
            return [failure.Message];
        }
        finally
        {
            ThrowsOnMissingContent = false;
            holder.Destroy();
        }
    }

    /// <summary>Applies the values of a named style to a component. Values without a matching member are ignored.</summary>
    public static void ApplyNamedStyle(this Component component, string style)
    {
        foreach (var attribute in ViewFiles.GetAttributesOfStyles(style))
            if (MemberSettableInViewFile.Find(component, attribute.Name.LocalName) is { } member)
                member.SetValue(component, ViewAttributeParser.ParseAsType(attribute.Value, member.Type));
    }

    /// <summary>If several classes have this name, a component is preferred.</summary>
    internal static Type GetClassByName(string name)
    {
        if (TypesByName.TryGetValue(name, out var cachedType))
            return cachedType;
        if (!TypeMetadataTokensByName.TryGetValue(name, out var tokens))
            throw new FormatException($"there is no class '{name}'");
        var types = tokens.ConvertAll(type => type.Module.ResolveType(type.Token));
        var foundType = types.FindLast(type => type.IsAssignableTo(typeof(Component))) ?? types[0];
        TypesByName[name] = foundType;
        return foundType;
    }

    internal static void ClearCache() => _viewFiles = null;

    private static Node Create(string view, Node? parent, Action<Node>? prepare)
    {
        var node = new ViewBuilder().Build(view, parent);
        prepare?.Invoke(node);
        InitializeComponents(node, static _ => true);
        return node;
    }

    // Initializes the engine's components before the game's components, whose hooks need them.
    private static void InitializeComponents(Node node, Func<Component, bool> filter)
    {
        var components = node.GetSelfAndDescendants()
            .SelectMany(each => each.Components)
            .Where(filter)
            .OrderBy(component => component.GetType().Assembly != typeof(ViewFactory).Assembly)
            .ToList();
        components.ForEach(component => component.RegisterAndCallOnCreate());
        components.ForEach(component => component.UpdateIsActiveAndEnabled());
    }
}
