#include "qorcoreui_adapter/host/cur_java_vm.h"

namespace KIVO::QOR {

CurJavaVM* CurJavaVM::GetInstance() {
    static CurJavaVM instance;
    return &instance;
}

}  // namespace KIVO::QOR
