namespace RibbonRoom;

/// <summary>The places on the screens where a feature can have an icon.</summary>
public enum FeatureIconPosition
{
    /// <summary>The row above the board. The icon is a <see cref="FeatureStripIcon"/>.</summary>
    TaskStrip,

    /// <summary>Over the board's Home button, for a short visit. The icon is a <see cref="GameplayFeatureIcon"/>.</summary>
    AboveHomeButton,

    /// <summary>Here and in the other places at home the icon is a <see cref="BaseHomeIcon"/>.</summary>
    HomeLeft,
    HomeRight,

    /// <summary>Between the two big buttons, where there is room for two.</summary>
    HomeBottom,
}

/// <summary>A feature with icons on the screens. It is asked all the while, so that they come and go while the player looks.</summary>
public interface IFeatureIconHandler : IFeatureHandler
{
    /// <summary>The name of its icon's view in that place; null while it has none there.</summary>
    string? GetIconView(FeatureIconPosition place);

    /// <summary>For a feature with several icons in one place: the views of the others, counted from 1; null behind the last.</summary>
    string? GetFurtherIconView(FeatureIconPosition place, int number) => null;
}

/// <summary>A feature's icon.</summary>
public interface IFeatureIcon
{
    /// <summary>Set before the icon's creation hook runs.</summary>
    IFeatureHandler? Feature { get; set; }
}

/// <summary>Keeps the icons of one place as the features want them.</summary>
/// <param name="add">Called with each new icon, to find it a place under its parent.</param>
/// <param name="remove">Called with each icon whose time is over, to destroy it.</param>
public sealed class FeatureIcons<T>(FeatureIconPosition place, Node parent, Action<T> add, Action<T> remove)
    where T : Component, IFeatureIcon
{
    private const float LookSeconds = 0.2f;

    private readonly Dictionary<(IFeatureIconHandler Feature, int Number), (string View, T Icon)> _icons = [];
    private readonly HashSet<IFeatureIconHandler> _failed = [];

    // Kept, so that a look at a resting screen makes no garbage.
    private readonly List<IFeatureIconHandler> _features = [];
    private readonly List<(IFeatureIconHandler, int)> _gone = [];
    private float _secondsSinceLook = LookSeconds;

    /// <summary>Every frame; true when an icon has come or gone.</summary>
    public bool Watch() => (_secondsSinceLook += Time.Delta) >= LookSeconds && Look();

    /// <summary>At once.</summary>
    public bool Look()
    {
        _secondsSinceLook = 0;
        _features.Clear();
        CurrentGame.Features?.FindHandlers(_features);
        var hasChanged = false;
        foreach (var key in _icons.Keys)
            if (!_features.Contains(key.Feature))
                _gone.Add(key);
        foreach (var key in _gone)
            hasChanged |= Remove(key);
        _gone.Clear();
        foreach (var feature in _features)
            hasChanged |= Arrange(feature);
        return hasChanged;
    }

    private bool Arrange(IFeatureIconHandler feature)
    {
        if (_failed.Contains(feature))
            return false;
        var (hasChanged, number) = (false, 0);
        try
        {
            for (string? view = ""; view != null || _icons.ContainsKey((feature, number)); number++)
            {
                view = number == 0 ? feature.GetIconView(place) : feature.GetFurtherIconView(place, number);
                hasChanged |= Arrange((feature, number), view);
            }
            return hasChanged;
        }
        catch (Exception failure)
        {
            _failed.Add(feature);
            LogManager.LogFailure($"{feature.GetType().Name} has no icon in the place {place}", failure);
            return Remove((feature, number)) || hasChanged;
        }
    }

    private bool Arrange((IFeatureIconHandler, int) key, string? view)
    {
        if (_icons.TryGetValue(key, out var shown) && shown.View == view && shown.Icon.IsAlive())
            return false;
        var hasChanged = Remove(key);
        if (view == null)
            return hasChanged;
        Create(key, view);
        return true;
    }

    // Noted before it wakes, so that one that fails then is cleared away.
    private void Create((IFeatureIconHandler Feature, int) key, string view) =>
        add(Views.Create<T>(view, parent, icon => (icon.Feature, _icons[key]) = (key.Feature, (view, icon))));

    private bool Remove((IFeatureIconHandler, int) key)
    {
        if (!_icons.Remove(key, out var shown))
            return false;
        if (shown.Icon.IsAlive())
            remove(shown.Icon);
        return true;
    }
}
