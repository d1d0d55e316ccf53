using System.Xml.Linq;

namespace Engine;

/// <summary>
/// For developers: when the file of a view changes, the changed attributes are applied to existing nodes at once. Added and removed
/// elements appear only when the view is created again.
/// </summary>
internal static class ViewReloader
{
    private static readonly List<(string View, List<(Node Node, XElement Element, List<XAttribute> Attributes)> Nodes)> TrackedViews = [];
    private static double _nextCheckTime;
    private static bool _isReloading;

    public static bool IsEnabled => App.IsDeveloperMode;

    public static void TrackView(string view, List<(Node, XElement, List<XAttribute>)> builtNodes)
    {
        if (!ViewFactory.ThrowsOnMissingContent && !_isReloading)
            TrackedViews.Add((view, builtNodes));
    }

    public static void ReloadIfFilesChanged()
    {
        if (!IsEnabled || Time.RealSeconds < _nextCheckTime)
            return;
        _nextCheckTime = Time.RealSeconds + 1;
        TrackedViews.RemoveAll(tracked => tracked.Nodes[0].Node.IsDestroyed);
        var hasChanges = ViewFactory.ViewFiles.HaveFilesChangedSinceLastCall();
        if (hasChanges)
            ReloadTrackedViews();
    }

    public static void Reset()
    {
        TrackedViews.Clear();
        _nextCheckTime = 0;
    }

    private static void ReloadTrackedViews()
    {
        ViewFactory.ClearCache();
        var holder = new Node("Reload") { Active = false };
        _isReloading = true;
        foreach (var copiesOfView in TrackedViews.GroupBy(tracked => tracked.View, tracked => tracked.Nodes))
            ReloadView(copiesOfView.Key, copiesOfView, holder);
        _isReloading = false;
        holder.Destroy();
    }

    private static void ReloadView(
        string view,
        IEnumerable<List<(Node Node, XElement Element, List<XAttribute> Attributes)>> copiesOfView,
        Node temporaryParent
    )
    {
        try
        {
            var newBuilder = new ViewBuilder();
            newBuilder.Build(view, temporaryParent);
            foreach (var nodes in copiesOfView)
            {
                var hasAddedOrRemovedNodes = nodes.Count != newBuilder.BuiltNodes.Count;
                if (!hasAddedOrRemovedNodes)
                    ApplyChangedAttributes(nodes, newBuilder);
            }
        }
        catch (ViewException failure)
        {
            Log.Warning(failure.Message);
        }
    }

    private static void ApplyChangedAttributes(
        List<(Node Node, XElement Element, List<XAttribute> Attributes)> nodes,
        ViewBuilder newBuilder
    )
    {
        for (var i = 0; i < nodes.Count; i++)
        {
            var (node, _, oldAttributes) = nodes[i];
            var (_, element, newAttributes) = newBuilder.BuiltNodes[i];
            foreach (var attribute in newAttributes)
            {
                var hasChanged = !oldAttributes.Exists(oldAttribute => oldAttribute.ToString() == attribute.ToString());
                if (hasChanged && node.IsAlive())
                    newBuilder.ReapplyAttribute(node, element, attribute);
            }
            nodes[i] = (node, element, newAttributes);
        }
    }
}
