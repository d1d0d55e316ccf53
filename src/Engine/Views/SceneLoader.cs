namespace Engine;

/// <summary>
/// A scene is a view directly below the root node. Loading a scene destroys all other children of the root node, except those that survive
/// scene changes.
/// </summary>
public static class SceneLoader
{
    public static Node Load(string view)
    {
        foreach (var node in Node.Root.Children.Where(node => !node.SurvivesSceneChange).ToArray())
            node.Destroy();
        return ViewFactory.Create(view);
    }

    /// <summary>Loads a scene in the next frame, so that the caller can finish its work.</summary>
    public static async Task<Node> LoadInNextFrame(string view)
    {
        await Async.WaitForNextFrame();
        return Load(view);
    }
}
