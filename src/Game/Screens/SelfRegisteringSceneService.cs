namespace RibbonRoom;

/// <summary>A component that registers itself in the service locator while it exists.</summary>
public abstract class SelfRegisteringSceneService<T> : SceneService
    where T : SelfRegisteringSceneService<T>
{
    protected override void OnCreate()
    {
        base.OnCreate();
        ServiceLocator.Instance.Register((T)this);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        ServiceLocator.Instance.Unregister<T>();
    }
}
