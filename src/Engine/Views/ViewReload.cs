/*
 * Carries edits of view files over to nodes that already exist. Remember collects the node list of
 * each built view, and Update looks for changed files at intervals. After a change, Reload builds
 * every remembered view once more under a temporary holder, and TakeChanges compares the new
 * attributes with the old ones, entry by entry.
 */
using System.Xml.Linq;

namespace Engine;

/// <summary>
/// For developers: when a view's file changes, living nodes take the changed attributes at once.
/// Added and removed elements show the next time that the view is made, since its components hold on to the old nodes.
/// </summary>
internal static class ViewReload
{
    private static readonly List<(string View, List<(Node Node, XElement Element, List<XAttribute> Attributes)> Nodes)> Living = [];
    private static double _nextLook;
    private static bool _reloading;

    public static bool IsOn => App.IsDeveloper;

    public static void Remember(string view, List<(Node, XElement, List<XAttribute>)> built)
    {
        // Without the check of _reloading, the temporary copies that Reload builds would be
        // remembered as well.
        if (!Views.Strict && !_reloading)
            Living.Add((view, built));
    }

    public static void Update()
    {
        if (!IsOn || Time.RealNow < _nextLook)
            return;
        _nextLook = Time.RealNow + 1;
        Living.RemoveAll(made => made.Nodes[0].Node.IsDestroyed);
        if (Views.Files.HaveChanged())
            Reload();
    }

    public static void Reset()
    {
        Living.Clear();
        _nextLook = 0;
    }

    private static void Reload()
    {
        Views.Forget();
        var holder = new Node("Reload") { Active = false };
        _reloading = true;
        foreach (var copies in Living.GroupBy(made => made.View, made => made.Nodes))
        {
            try
            {
                var fresh = new ViewBuilder();
                fresh.Build(copies.Key, holder);
                // Entries are matched by position, so a copy with 5 entries is left alone if the
                // view now has 6.
                foreach (var nodes in copies.Where(nodes => nodes.Count == fresh.Built.Count))
                    TakeChanges(nodes, fresh);
            }
            catch (ViewException fault)
            {
                Log.Warning(fault.Message);
            }
        }
        _reloading = false;
        holder.Destroy();
    }

    private static void TakeChanges(List<(Node Node, XElement Element, List<XAttribute> Attributes)> nodes, ViewBuilder fresh)
    {
        for (var i = 0; i < nodes.Count; i++)
        {
            var ((node, _, old), (_, element, now)) = (nodes[i], fresh.Built[i]);
            // Attributes are compared as text, name and value together: x="1" changed to x="2" is
            // applied again, while unchanged ones are not, so values altered at run time survive.
            foreach (
                var attribute in now.Where(attribute => node.IsAlive() && !old.Exists(known => known.ToString() == attribute.ToString()))
            )
                fresh.Reapply(node, element, attribute);
            // The next change is compared with these attributes, not with those of the first
            // build.
            nodes[i] = (node, element, now);
        }
    }
}
