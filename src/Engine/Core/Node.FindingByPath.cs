/*
 * Searches the tree depth-first with backtracking, where each matched name is cut from the front
 * of the path and the rest is sought below the matched node.
 */
namespace Engine;

public sealed partial class Node
{
    /// <summary>
    /// Returns the descendant at a path, such as "Panel/Icon". There may be other nodes between the named ones. Active nodes are preferred.
    /// </summary>
    public Node? FindDescendant(string path)
    {
        var names = path.Split('/');
        // Inactive nodes are considered only if no path through active ones matches.
        return FindDescendant(names, activeOnly: true) ?? FindDescendant(names, activeOnly: false);
    }

    /// <summary>
    /// When no names are left, this node matched the last one. A match that starts at a child wins
    /// over deeper ones.
    /// </summary>
    private Node? FindDescendant(ReadOnlySpan<string> names, bool activeOnly) =>
        names.IsEmpty ? this : FindByPathStartingAtChild(names, activeOnly) ?? FindByPathStartingBelowChildren(names, activeOnly);

    private Node? FindByPathStartingAtChild(ReadOnlySpan<string> names, bool activeOnly)
    {
        foreach (var child in _children)
        {
            if (child.Name != names[0] || (activeOnly && !child._isActive))
                continue;
            // If the first of two Panels has no Icon below it, "Panel/Icon" is still found in the
            // second.
            var found = child.FindDescendant(names[1..], activeOnly);
            if (found is not null)
                return found;
        }
        return null;
    }

    private Node? FindByPathStartingBelowChildren(ReadOnlySpan<string> names, bool activeOnly)
    {
        foreach (var child in _children)
        {
            if (activeOnly && !child._isActive)
                continue;
            var found = child.FindDescendant(names, activeOnly);
            if (found is not null)
                return found;
        }
        return null;
    }
}
