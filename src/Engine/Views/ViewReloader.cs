/*
 * Applies edited attributes in view files to nodes that already exist. TrackView stores the node
 * list of each built view, and ReloadIfFilesChanged polls at most once per second and starts a
 * reload when files have changed. A reload builds each tracked view once more under an inactive
 * temporary node, then compares this build with the tracked copies by list index, so both lists
 * must have the same node order.
 */
using System.Xml.Linq;

namespace Engine;

/// <summary>
/// For developers: when the file of a view changes, the changed attributes are applied to existing nodes at once. Added and removed
/// elements appear only when the view is created again.
/// </summary>
internal static class ViewReloader
{
    private static readonly PerGame<ReloaderState> State = new(static () => new());

    public static bool IsEnabled => App.IsDeveloperMode;

    public static void TrackView(string view, List<(Node, XElement, List<XAttribute>)> builtNodes)
    {
        // Calls made during a reload are ignored, so the temporary nodes of ReloadTrackedViews do
        // not become tracked copies.
        if (!ViewFactory.ThrowsOnMissingContent && !State.Value.IsReloading)
            State.Value.TrackedViews.Add((view, builtNodes));
    }

    public static void ReloadIfFilesChanged()
    {
        if (!IsEnabled || Time.RealSeconds < State.Value.NextCheckTime)
            return;
        State.Value.NextCheckTime = Time.RealSeconds + 1;
        // The first node stands for the whole copy, so a tracked list must not be empty.
        State.Value.TrackedViews.RemoveAll(tracked => tracked.Nodes[0].Node.IsDestroyed);
        var hasChanges = ViewFactory.ViewFiles.HaveFilesChangedSinceLastCall();
        if (hasChanges)
            ReloadTrackedViews();
    }

    private static void ReloadTrackedViews()
    {
        ViewFactory.ClearCache();
        var holder = new Node("Reload") { Active = false };
        State.Value.IsReloading = true;
        foreach (var copiesOfView in State.Value.TrackedViews.GroupBy(tracked => tracked.View, tracked => tracked.Nodes))
            ReloadView(copiesOfView.Key, copiesOfView, holder);
        State.Value.IsReloading = false;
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
                // XAttribute.ToString returns name and value, so width="10" changed to width="12"
                // finds no equal text and is applied, as is a new attribute. A deleted attribute
                // is not in newAttributes and causes no call.
                var hasChanged = !oldAttributes.Exists(oldAttribute => oldAttribute.ToString() == attribute.ToString());
                if (hasChanged && node.IsAlive())
                    newBuilder.ReapplyAttribute(node, element, attribute);
            }
            // The new attributes become the base of the next comparison, so the same edit is not
            // applied again.
            nodes[i] = (node, element, newAttributes);
        }
    }

    private sealed class ReloaderState
    {
        public readonly List<(string View, List<(Node Node, XElement Element, List<XAttribute> Attributes)> Nodes)> TrackedViews = [];
        public double NextCheckTime;
        public bool IsReloading;
    }
}
