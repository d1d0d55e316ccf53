namespace RibbonRoom;

/// <summary>The places on the screens where a feature can have an icon.</summary>
public enum FeatureIconPosition
{
    /// <summary>The row above the board. The icon is a <see cref="FeatureTaskStripIcon"/>.</summary>
    TaskStrip,

    /// <summary>Over the board's Home button, for a short visit. The icon is a <see cref="BoardFeatureIcon"/>.</summary>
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
    string? GetIconViewName(FeatureIconPosition position);

    /// <summary>For a feature with several icons in one place: the views of the others, counted from 1; null behind the last.</summary>
    string? GetAdditionalIconViewName(FeatureIconPosition position, int number) => null;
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
    private const float CheckIntervalSeconds = 0.2f;

    private readonly Dictionary<(IFeatureIconHandler Feature, int Number), (string View, T Icon)> _iconsByFeature = [];
    private readonly HashSet<IFeatureIconHandler> _failedHandlers = [];

    // Kept, so that a look at a resting screen makes no garbage.
    private readonly List<IFeatureIconHandler> _iconHandlers = [];
    private readonly List<(IFeatureIconHandler, int)> _removedIconKeys = [];
    private float _secondsSinceCheck = CheckIntervalSeconds;

    /// <summary>Every frame; true when an icon has come or gone.</summary>
    public bool UpdateIfDue()
    {
        _secondsSinceCheck += Time.DeltaSeconds;
        if (_secondsSinceCheck < CheckIntervalSeconds)
            return false;
        return UpdateIcons();
    }

    /// <summary>At once.</summary>
    public bool UpdateIcons()
    {
        _secondsSinceCheck = 0;
        _iconHandlers.Clear();
        CurrentGame.Features?.CollectHandlers(_iconHandlers);
        var hasChanged = false;
        foreach (var key in _iconsByFeature.Keys)
            if (!_iconHandlers.Contains(key.Feature))
                _removedIconKeys.Add(key);
        foreach (var key in _removedIconKeys)
            hasChanged |= RemoveIcon(key);
        _removedIconKeys.Clear();
        foreach (var feature in _iconHandlers)
            hasChanged |= UpdateIcon(feature);
        return hasChanged;
    }

    private bool UpdateIcon(IFeatureIconHandler feature)
    {
        if (_failedHandlers.Contains(feature))
            return false;
        var hasChanged = false;
        var number = 0;
        try
        {
            // Continues past the last view name, to remove icons that the feature no longer has.
            string? viewName;
            do
            {
                viewName = number == 0 ? feature.GetIconViewName(place) : feature.GetAdditionalIconViewName(place, number);
                hasChanged |= UpdateIcon((feature, number), viewName);
                number++;
            } while (viewName != null || _iconsByFeature.ContainsKey((feature, number)));
            return hasChanged;
        }
        catch (Exception failure)
        {
            _failedHandlers.Add(feature);
            LogManager.LogFailure($"{feature.GetType().Name} has no icon in the place {place}", failure);
            var wasRemoved = RemoveIcon((feature, number));
            return wasRemoved || hasChanged;
        }
    }

    private bool UpdateIcon((IFeatureIconHandler, int) key, string? view)
    {
        if (_iconsByFeature.TryGetValue(key, out var shown) && shown.View == view && shown.Icon.IsAlive())
            return false;
        var hasChanged = RemoveIcon(key);
        if (view == null)
            return hasChanged;
        CreateIcon(key, view);
        return true;
    }

    // Noted before it wakes, so that one that fails then is cleared away.
    private void CreateIcon((IFeatureIconHandler Feature, int) key, string view)
    {
        var createdIcon = Views.Create<T>(view, parent, icon =>
        {
            icon.Feature = key.Feature;
            _iconsByFeature[key] = (view, icon);
        });
        add(createdIcon);
    }

    private bool RemoveIcon((IFeatureIconHandler, int) key)
    {
        if (!_iconsByFeature.Remove(key, out var shown))
            return false;
        if (shown.Icon.IsAlive())
            remove(shown.Icon);
        return true;
    }
}
