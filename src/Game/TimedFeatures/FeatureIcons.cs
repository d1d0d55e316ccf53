namespace RibbonRoom;

/// <summary>The places on the screens that can contain the icon of a feature.</summary>
public enum FeatureIconPosition
{
    /// <summary>The task strip above the board. The icon is a <see cref="FeatureTaskStripIcon"/>.</summary>
    TaskStrip,

    /// <summary>Above the board's Home button, for a short time. The icon is a <see cref="BoardFeatureIcon"/>.</summary>
    AboveHomeButton,

    /// <summary>On the left of the home screen. In all places of the home screen the icon is a <see cref="BaseHomeIcon"/>.</summary>
    HomeLeft,
    HomeRight,

    HomeBottom,
}

/// <summary>A feature with icons. Their names are requested regularly, so the icons can change at any time.</summary>
public interface IFeatureWithIcons : IFeatureHandler
{
    /// <summary>Returns the name of the icon's view in this place, or null if the feature has no icon there now.</summary>
    string? GetIconViewName(FeatureIconPosition position);

    /// <summary>
    /// Returns the view name of a further icon in the same place, or null if there is none. The first further icon has the number 1.
    /// </summary>
    string? GetAdditionalIconViewName(FeatureIconPosition position, int iconNumber) => null;
}

public interface IFeatureIcon
{
    /// <summary>The feature that the icon belongs to. It is set before the icon's OnCreate is called.</summary>
    IFeatureHandler? Feature { get; set; }
}

/// <summary>Creates and removes the feature icons at one position of the screen.</summary>
/// <param name="add">Called with each new icon, to position it.</param>
/// <param name="remove">Called with each icon that is no longer needed, to destroy it.</param>
public sealed class FeatureIcons<T>(FeatureIconPosition place, Node parent, Action<T> add, Action<T> remove)
    where T : Component, IFeatureIcon
{
    private const float SecondsBetweenIconUpdates = 0.2f;

    private readonly Dictionary<(IFeatureWithIcons Feature, int Number), (string View, T Icon)> _iconsByFeature = [];
    private readonly HashSet<IFeatureWithIcons> _featuresWithIconErrors = [];

    // Reused, so that the regular checks allocate no memory.
    private readonly List<IFeatureWithIcons> _featuresWithIcons = [];
    private readonly List<(IFeatureWithIcons, int)> _removedIconKeys = [];
    private float _secondsSinceIconUpdate = SecondsBetweenIconUpdates;

    /// <summary>Updates the icons several times a second and returns true if one was added or removed.</summary>
    public bool UpdateIconsIfDue()
    {
        _secondsSinceIconUpdate += Time.DeltaSeconds;
        if (_secondsSinceIconUpdate < SecondsBetweenIconUpdates)
            return false;
        return UpdateIcons();
    }

    /// <summary>Returns true if an icon was added or removed.</summary>
    public bool UpdateIcons()
    {
        _secondsSinceIconUpdate = 0;
        _featuresWithIcons.Clear();
        CurrentGame.Features?.AddHandlersToList(_featuresWithIcons);
        var hasChanged = RemoveIconsOfStoppedFeatures();
        foreach (var feature in _featuresWithIcons)
            hasChanged |= UpdateIconsOfFeature(feature);
        return hasChanged;
    }

    private bool RemoveIconsOfStoppedFeatures()
    {
        var hasChanged = false;
        foreach (var key in _iconsByFeature.Keys)
            if (!_featuresWithIcons.Contains(key.Feature))
                _removedIconKeys.Add(key);
        foreach (var key in _removedIconKeys)
            hasChanged |= RemoveIcon(key);
        _removedIconKeys.Clear();
        return hasChanged;
    }

    private bool UpdateIconsOfFeature(IFeatureWithIcons feature)
    {
        if (_featuresWithIconErrors.Contains(feature))
            return false;
        var hasChanged = false;
        var number = 0;
        try
        {
            bool mustCheckNextIcon;
            do
            {
                var viewName = number == 0 ? feature.GetIconViewName(place) : feature.GetAdditionalIconViewName(place, number);
                hasChanged |= UpdateIcon((feature, number), viewName);
                var isNextIconShown = _iconsByFeature.ContainsKey((feature, number + 1));
                mustCheckNextIcon = viewName != null || isNextIconShown;
                number++;
            } while (mustCheckNextIcon);
            return hasChanged;
        }
        catch (Exception failure)
        {
            _featuresWithIconErrors.Add(feature);
            LogManager.LogFailedAction($"{feature.GetType().Name} cannot create its icon at {place}", failure);
            var wasRemoved = RemoveIcon((feature, number));
            return wasRemoved || hasChanged;
        }
    }

    private bool UpdateIcon((IFeatureWithIcons, int) key, string? viewName)
    {
        if (_iconsByFeature.TryGetValue(key, out var shown) && shown.View == viewName && shown.Icon.IsAlive())
            return false;
        var hasChanged = RemoveIcon(key);
        if (viewName == null)
            return hasChanged;
        CreateIcon(key, viewName);
        return true;
    }

    // Registers the icon before its OnCreate is called, so that the icon can be removed if OnCreate fails.
    private void CreateIcon((IFeatureWithIcons Feature, int) key, string viewName)
    {
        var createdIcon = ViewFactory.Create<T>(viewName, parent, icon =>
        {
            icon.Feature = key.Feature;
            _iconsByFeature[key] = (viewName, icon);
        });
        add(createdIcon);
    }

    private bool RemoveIcon((IFeatureWithIcons, int) key)
    {
        if (!_iconsByFeature.Remove(key, out var shown))
            return false;
        if (shown.Icon.IsAlive())
            remove(shown.Icon);
        return true;
    }
}
