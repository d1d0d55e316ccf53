/*
 * Records the origin of something as a list of typed tags: callers add tags in a chain, and later
 * code asks by type with IsFrom or reads a tag's data through GetLocation.
 */
using System.Diagnostics.CodeAnalysis;

namespace RibbonRoom;

/// <summary>A chain of tags that travels with a reward or a popup and tells where it came from.</summary>
public class LocationHandler
{
    private readonly List<LocationBase> _locationList = [];

    private LocationHandler() { }

    public static LocationHandler Get() => new();

    public LocationHandler AddLocation<T>()
        where T : LocationBase, new() => AddLocationSelf<T>().LocationHandler;

    public T AddLocationSelf<T>()
        where T : LocationBase, new()
    {
        // The link back to this handler lets a tag's own setter return to the chain.
        var tag = new T { LocationHandler = this };
        _locationList.Add(tag);
        return tag;
    }

    /// <summary>
    /// Returns the earliest matching tag, or null if there is none.
    /// </summary>
    public T? GetLocation<T>()
        where T : LocationBase => (T?)_locationList.Find(tag => tag is T);

    public bool IsFrom<T>() => _locationList.Exists(tag => tag is T);

    public bool IsFrom<T1, T2>() => IsFrom<T1>() || IsFrom<T2>();

    public bool IsFrom<T1, T2, T3>() => IsFrom<T1, T2>() || IsFrom<T3>();

    public bool IsFrom<T1, T2, T3, T4>() => IsFrom<T1, T2, T3>() || IsFrom<T4>();
}
